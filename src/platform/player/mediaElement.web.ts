let element: HTMLVideoElement | undefined
let holder: HTMLElement | undefined

/** The one element that plays episodes. It lives outside every view: taken out of the page it would pause, moved within it plays on. */
export function mediaElement(): HTMLVideoElement {
  if (element) return element
  element = document.createElement('video')
  element.playsInline = true
  element.style.cssText = 'display: block; width: 100%; height: 100%; object-fit: contain'
  holder = document.createElement('div')
  holder.hidden = true
  holder.append(element)
  document.body.append(holder)
  return element
}

/** Shows the element in a view, until the returned function is called. */
export function showIn(place: HTMLElement): () => void {
  const shown = mediaElement()
  place.append(shown)
  return () => {
    if (shown.parentElement === place) holder?.append(shown)
  }
}
