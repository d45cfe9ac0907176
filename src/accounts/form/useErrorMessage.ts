import type {errorMessages} from '#/core/config/texts'
import {useAppSelector} from '#/data/store/hooks'

/** The configured text of an error or a hint. Without one there is nothing to show. */
export const useErrorMessage = (key: keyof typeof errorMessages): string | undefined => useAppSelector(state => state.config.error_messages[key])
