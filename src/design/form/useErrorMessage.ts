import type {errorMessages} from '#/core/config/texts'
import {useAppSelector} from '#/data/store/hooks'

/** The configured text of an error or a hint, if there is one. */
export const useErrorMessage = (key: keyof typeof errorMessages): string | undefined => useAppSelector(state => state.config.error_messages[key])
