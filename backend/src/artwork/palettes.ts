/*
 * Names sets of six colours, each colour under the role it plays in a drawing, so that a scene can
 * be recoloured by passing it another set. `ink` in covers.ts chooses between `deep` and `light`
 * for text, so the one must stay dark and the other bright. Its brightness sum reads pairs of
 * digits after the `#`, so colours need the six-digit form.
 */
import type {Palette} from './shapes.ts'

/** Shared by all artwork, so that any two pictures fit together on a screen. */
export const palettes = {
  harbour: {ground: '#1B3A5C', deep: '#0E1F38', mid: '#4B7FA3', accent: '#F26B4E', light: '#F7EBD6', extra: '#F3B95F'},
  ledger: {ground: '#F5ECDD', deep: '#20302D', mid: '#2F7D69', accent: '#EF7A36', light: '#FFFAF0', extra: '#F6C667'},
  meadow: {ground: '#9AD5C8', deep: '#23425C', mid: '#B9683C', accent: '#E9574F', light: '#FFF5E0', extra: '#F8CC57'},
  lantern: {ground: '#6E1F3A', deep: '#3A0F26', mid: '#B5384A', accent: '#F7A83A', light: '#FDE9CB', extra: '#F2784B'},
  night: {ground: '#1A1D45', deep: '#0D0F28', mid: '#42468F', accent: '#F8CD6E', light: '#F0EBF8', extra: '#948CE2'},
  peach: {ground: '#F4BDA6', deep: '#3D2B4C', mid: '#7DB8C8', accent: '#E2543C', light: '#FFF4E6', extra: '#F8D68B'},
  clay: {ground: '#C8502F', deep: '#43170F', mid: '#E58A4D', accent: '#F8C968', light: '#FBECD8', extra: '#8E2F1F'},
  moss: {ground: '#27493C', deep: '#132A21', mid: '#5F9467', accent: '#F0B443', light: '#F2ECD7', extra: '#A9C9A0'},
  plum: {ground: '#5A3263', deep: '#2B1834', mid: '#A9568D', accent: '#F6B25D', light: '#F9E9E4', extra: '#EA8C8C'},
  frost: {ground: '#DDE5E3', deep: '#24313B', mid: '#7096A3', accent: '#D8483B', light: '#FCFCF7', extra: '#EBB24C'},
  citrus: {ground: '#F4B83A', deep: '#2C2B4E', mid: '#E8682F', accent: '#2F7F86', light: '#FFF7E3', extra: '#F08F7A'},
  lagoon: {ground: '#15707A', deep: '#0A3540', mid: '#3FA7A3', accent: '#F7B84B', light: '#EFF6EA', extra: '#F07F5E'},
} satisfies Record<string, Palette>
/**
 * The exact names survive because `satisfies` checks the object without widening it; with a type
 * annotation instead, this would be plain `string`.
 */
export type PaletteName = keyof typeof palettes
