import alertImage from '#/assets/images/Alert-2x.png'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {SettingsPage} from '../SettingsPage'

/** Shown when the stats could not be loaded. */
export const StatsMissing = ({onBack, onRetry}: {onBack: () => void; onRetry: () => unknown}) => (
  <SettingsPage back={onBack}>
    <NoScreenData title="Whoops!" message="We're unable to load your listening stats right now." imgSource={alertImage} local onRetry={onRetry} />
  </SettingsPage>
)
