let element: HTMLVideoElement | undefined
let hiddenContainer: HTMLElement | undefined

/** The singleton element that plays episodes. It is moved between views and always stays in the document, because removing it would pause it. */
export function mediaElement(): HTMLVideoElement {
  if (element) return element
  element = document.createElement('video')
  element.playsInline = true
  element.style.cssText = 'display: block; width: 100%; height: 100%; object-fit: contain'
  hiddenContainer = document.createElement('div')
  hiddenContainer.hidden = true
  hiddenContainer.append(element)
  document.body.append(hiddenContainer)
  return element
}

/** Shows the element in a view, until the returned function is called. */
export function showIn(container: HTMLElement): () => void {
  const shown = mediaElement()
  container.append(shown)
  return () => {
    if (shown.parentElement === container) hiddenContainer?.append(shown)
  }
}
