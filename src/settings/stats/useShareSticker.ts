import {useContext, useState} from 'react'
import {ToastContext} from '#/design/toasts/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {shareStatsSticker} from './share'

/** For one page: one sticker at a time, and none once the listener has gone on. */
export function useShareSticker() {
  const {isFocused} = useBrimolaNavigation()
  const {showToastNotification} = useContext(ToastContext)
  const [isBusy, setBusy] = useState(false)
  const onFailure = () => void showToastNotification({type: 'error', text: 'Unable to share. Please try again.', key: 'share-sticker'})
  const shareSticker = (address: string, isInstagramStory: boolean) =>
    void shareStatsSticker({address, isInstagramStory, setBusy, isWanted: isFocused, onFailure})
  return {isBusy, shareSticker}
}
