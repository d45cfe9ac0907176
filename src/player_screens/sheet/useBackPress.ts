import {useEffect} from 'react'
import {removeModal} from '#/core/modal/modal'
import {
  ATMOS_INFO_MODAL_KEY,
  FIRST_TIME_DOWNLOAD_MODAL_KEY,
  OVERFLOW_MODAL_KEY,
  PLAYER_SPEED_MODAL_KEY,
  RESTRICTED_BATTERY_MODAL_KEY,
  SLEEPTIMER_MODAL_KEY,
  VIDEO_GO_ONLINE,
  VIDEO_WIFI_ONLY_MODAL_KEY,
} from '#/core/names/modalKeys'
import {useAppDispatch, useSelectorRef} from '#/data/store/hooks'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'

const OPENED_OVER_PLAYER = [
  OVERFLOW_MODAL_KEY,
  PLAYER_SPEED_MODAL_KEY,
  SLEEPTIMER_MODAL_KEY,
  ATMOS_INFO_MODAL_KEY,
  VIDEO_WIFI_ONLY_MODAL_KEY,
  VIDEO_GO_ONLINE,
  RESTRICTED_BATTERY_MODAL_KEY,
  FIRST_TIME_DOWNLOAD_MODAL_KEY,
]

/** Android's back button closes what lies over the player, then the player, and only then goes back. */
export function useBackPress(playerVisible: boolean) {
  const dispatch = useAppDispatch()
  const modals = useSelectorRef(state => state.modal.modals)
  useEffect(
    () =>
      phone.onBack(() => {
        const open = OPENED_OVER_PLAYER.find(key => modals.current[key])
        if (open) dispatch(removeModal(open))
        else if (playerVisible) dispatch(setPlayerVisibility(false))
        return Boolean(open) || playerVisible
      }),
    [dispatch, modals, playerVisible],
  )
}
