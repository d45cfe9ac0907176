export const DEV_MENU_TITLE = 'Brimola Dev Menu'
