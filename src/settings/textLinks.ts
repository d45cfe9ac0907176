import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'

/** Tracks a press on one of the settings screen's actions. */
export const trackTextLink = (label: string) =>
  trackEvent(EVENTS.ITEM_SELECTED, {
    object_label: label,
    object_type: ANALYTICS_ITEM_SELECTED_VALUES.TEXT_LINK,
    screen_name: ANALYTICS_SCREEN_NAMES.SETTINGS,
  })
