import alertImage from '#/assets/images/Alert-2x.png'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {SettingsPage} from '../SettingsPage'

/** Stands in for a year that cannot be had right now. */
export const StatsMissing = ({onBack, onRetry}: {onBack: () => void; onRetry: () => unknown}) => (
  <SettingsPage back={onBack}>
    <NoScreenData title="Whoops!" message="We're unable to load your listening stats right now." imgSource={alertImage} local onRetry={onRetry} />
  </SettingsPage>
)
