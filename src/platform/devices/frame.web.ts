/** With `?devices=1` the page renders the devices panel, and the application runs in an iframe. Otherwise none of this is loaded. */
export function startInFrame(start: () => void) {
  const mode = new URLSearchParams(location.search).get('devices')
  if (mode === '1') void import('./panel').then(({renderPanel}) => renderPanel())
  else if (mode === 'phone')
    // The receivers are a separate chunk, so that the cast button can load them without the other devices.
    void Promise.all([import('./devices'), import('../cast/receiver')]).then(([{devices}, {castDevice}]) => {
      Object.assign(window, {devices: {...devices, cast: castDevice}})
      start()
      window.parent.dispatchEvent(new Event('phone')) // the panel waits for this event
    })
  else start()
}
