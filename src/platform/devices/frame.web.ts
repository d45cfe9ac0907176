/** With `?devices=1` this page is a phone and its panel, and the application runs inside. At its plain address nothing of this is loaded. */
export function startInFrame(start: () => void) {
  const wanted = new URLSearchParams(location.search).get('devices')
  if (wanted === '1') void import('./panel').then(({drawPanel}) => drawPanel())
  else if (wanted === 'phone')
    // The receivers are a file of their own, which the cast button loads without the other devices.
    void Promise.all([import('./devices'), import('../cast/receiver')]).then(([{devices}, {castDevice}]) => {
      Object.assign(window, {devices: {...devices, cast: castDevice}})
      start()
      window.parent.dispatchEvent(new Event('phone')) // the panel waits for it
    })
  else start()
}
