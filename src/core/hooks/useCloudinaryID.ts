import {useAppSelector} from '#/data/store/hooks'

/** The application's account on the image transformation service. */
export const useCloudinaryID = (): string => useAppSelector(state => state.config.cloudinary_account_name || '')
