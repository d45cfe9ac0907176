// The play triangles are drawn in the opposite direction to the outlines, which cuts them out.
const letters = [
  'M0 0h19.5a9.75 9.75 0 0 1 7.04 16.5a11 11 0 0 1-5.54 20.5h-21zm10.5 6.5v8.5l7.5-4.25zm0 14.25v9.5l8.5-4.75z',
  'M37.3 0h20.5a12.25 12.25 0 0 1 5.6 23.1l7.9 13.9h-12l-6.9-12.5h-4.6v12.5h-10.5zm10.5 7.5v9.5l8.5-4.75z',
  'M76.3 0h10.5v37h-10.5z',
  'M92.6 0h11l10.5 16.5l10.5-16.5h11v37h-10.5v-19.5l-8.5 13h-5l-8.5-13v19.5h-10.5z',
  'M158.9 0a18.5 18.5 0 0 1 0 37a18.5 18.5 0 0 1 0-37zm-5 9.5v18l15-9z',
  'M182.7 0h10.5v27.5h14.5v9.5h-25z',
  'M224.25 0h11.5l14.25 37h-11.25l-1.75-5h-14l-1.75 5h-11.25zm5.75 10.5l-4.6 13.5h9.2z',
]

/** The product name as one SVG path, 250 × 37. */
export const WORDMARK = letters.join('')

/** Only its first letter, used as the logo, 32 × 37. */
export const INITIAL = letters[0]
