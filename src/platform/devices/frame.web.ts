/** With `?devices=1` this page is a phone and its panel, and the application runs inside. At its plain address nothing of this is loaded. */
export function startInFrame(start: () => void) {
  const wanted = new URLSearchParams(location.search).get('devices')
  if (wanted === '1') void import('./panel').then(({drawPanel}) => drawPanel())
  else if (wanted === 'phone')
    void import('./devices').then(({devices}) => {
      Object.assign(window, {devices})
      start()
      window.parent.dispatchEvent(new Event('phone')) // the panel waits for it
    })
  else start()
}
