import {useContext, useState} from 'react'
import {ToastContext} from '#/design/toasts/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {shareStatsSticker} from './share'

/** Shares a sticker from a stats page, unless the user leaves the page before it has loaded. */
export function useShareSticker() {
  const {isFocused} = useBrimolaNavigation()
  const {showToastNotification} = useContext(ToastContext)
  const [isBusy, setBusy] = useState(false)
  const onFailure = () => void showToastNotification({type: 'error', text: 'Unable to share. Please try again.', key: 'share-sticker'})
  const shareSticker = (address: string, isInstagramStory: boolean) => void shareStatsSticker({address, isInstagramStory, setBusy, isFocused, onFailure})
  return {isBusy, shareSticker}
}
