import {writeFileSync} from 'node:fs'
import {renderAsync} from '@resvg/resvg-js'
import type {Loose} from './engine'
import {textScale} from './paragraph'
import type {Phone} from './phone'
import {type Drawn, sceneOf} from './scene'
import {statusBarOf} from './statusBar'
import {type Box, isInput, isText, type ShadowNode} from './tree'

const escaped = (text: string) => text.replace(/[<>&"]/g, letter => `&#${letter.charCodeAt(0)};`)
const number = (value: number) => Math.round(value * 100) / 100

function paint(color: Loose, name = 'fill'): string {
  if (typeof color !== 'number') return `${name}="none"`
  const argb = color >>> 0
  return `${name}="#${(argb & 0xffffff).toString(16).padStart(6, '0')}" ${name}-opacity="${number((argb >>> 24) / 255)}"`
}

const radiusOf = ({borderRadius = 0, borderTopLeftRadius, borderTopStartRadius}: Loose, {width, height}: Box) => {
  const radius = borderTopLeftRadius ?? borderTopStartRadius ?? borderRadius
  return typeof radius === 'string' ? (Number.parseFloat(radius) / 100) * Math.min(width, height) : Math.min(radius, width / 2, height / 2)
}

/** Saves a screenshot. It shows boxes, texts, colours and pictures, but not every detail. */
export async function takePicture(phone: Phone, file: string): Promise<void> {
  const {width, height, insets} = phone.screen
  const defs: string[] = []
  const fonts = new Set<string>()
  let last = 0
  const parts: string[] = []

  const render = async (zoom: number): Promise<Buffer> => {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><defs>${defs.join('')}</defs><rect width="100%" height="100%" fill="#fff"/>${parts.join('\n')}</svg>`
    const drawing = await renderAsync(svg, {fitTo: {mode: 'zoom', value: zoom}, font: {fontFiles: [...fonts], loadSystemFonts: false}})
    return drawing.asPng()
  }

  const define = (make: (id: string) => string) => {
    const id = `d${++last}`
    defs.push(make(id))
    return id
  }

  const rect = ({x, y, width, height}: Box, radius: number, more: string) =>
    `<rect x="${number(x)}" y="${number(y)}" width="${number(width)}" height="${number(height)}" rx="${number(radius)}" ${more}/>`

  const letters = ({node, box, props}: Drawn): string => {
    if (isInput(node)) {
      const text = node.family.state.text || node.props.placeholder || ''
      const font = phone.fonts.get(props.fontFamily, props.fontWeight)
      fonts.add(font.file)
      const size = (props.fontSize ?? 14) * textScale(props, phone.screen.fontScale)
      const shown = node.family.state.text && props.secureTextEntry ? '•'.repeat(text.length) : text
      return `<text x="${box.x + (props.paddingLeft ?? props.paddingHorizontal ?? 0)}" y="${box.y + box.height / 2 + size / 3}" font-family="${font.family}" font-weight="${font.weight}" font-size="${size}" ${paint(node.family.state.text ? (props.color ?? 0xff000000) : (props.placeholderTextColor ?? 0xff888888))}>${escaped(shown)}</text>`
    }
    let y = box.y + (props.paddingTop ?? props.paddingVertical ?? props.padding ?? 0)
    const left = box.x + (props.paddingLeft ?? props.paddingHorizontal ?? props.padding ?? 0)
    const room = node.family.frame.width - (left - box.x) * 2
    const scale = node.family.frame.width > 0 ? box.width / node.family.frame.width : 1
    return (node.family.paragraph?.lines ?? [])
      .map(line => {
        const start = props.textAlign === 'center' ? (room - line.width) / 2 : props.textAlign === 'right' ? room - line.width : 0
        const baseline = y + line.baseline * scale
        y += line.height * scale
        return line.pieces
          .map(piece => {
            fonts.add(piece.font.file)
            return `<text x="${number(left + (start + piece.x) * scale)}" y="${number(baseline)}" font-family="${piece.font.family}" font-weight="${piece.font.weight}" font-size="${number(piece.size * scale)}" letter-spacing="${piece.letterSpacing}" ${piece.underline ? 'text-decoration="underline"' : ''} ${paint(piece.color ?? 0xff000000)} xml:space="preserve">${escaped(piece.text)}</text>`
          })
          .join('')
      })
      .join('')
  }

  const image = async ({box, props}: Drawn, clip: string): Promise<string> => {
    const uri = [props.source ?? props.src].flat()[0]?.uri
    if (!uri) return ''
    try {
      const {type, data} = await phone.picture(uri)
      if (type === 'image/webp') return rect(box, 0, 'fill="#888" fill-opacity="0.5"')
      const fit = props.contentFit ?? props.resizeMode ?? 'cover'
      const ratio = fit === 'fill' || fit === 'stretch' ? 'none' : `xMidYMid ${fit === 'contain' ? 'meet' : 'slice'}`
      const shape = define(id => `<clipPath id="${id}">${rect(box, radiusOf(props, box), '')}</clipPath>`)
      const tint =
        typeof props.tintColor === 'number' &&
        define(
          id =>
            `<filter id="${id}"><feFlood flood-color="#${(props.tintColor & 0xffffff).toString(16).padStart(6, '0')}"/><feComposite in2="SourceGraphic" operator="in"/></filter>`,
        )
      return `<g clip-path="url(#${clip})"><g clip-path="url(#${shape})"><image x="${box.x}" y="${box.y}" width="${box.width}" height="${box.height}" preserveAspectRatio="${ratio}" ${tint ? `filter="url(#${tint})"` : ''} href="data:${type};base64,${data.toString('base64')}"/></g></g>`
    } catch {
      return rect(box, radiusOf(props, box), 'fill="none" stroke="#f0f" stroke-dasharray="4"') // a picture that failed to load
    }
  }

  const gradient = ({box, props}: Drawn): string => {
    const {colors = [], locations, startPoint = [0.5, 0], endPoint = [0.5, 1]} = props
    const stops = colors.map(
      (color: number, at: number) =>
        `<stop offset="${locations?.[at] ?? at / (colors.length - 1)}" ${paint(color, 'stop-color').replace('stop-color-opacity', 'stop-opacity')}/>`,
    )
    const id = define(
      id => `<linearGradient id="${id}" x1="${startPoint[0]}" y1="${startPoint[1]}" x2="${endPoint[0]}" y2="${endPoint[1]}">${stops.join('')}</linearGradient>`,
    )
    return rect(box, radiusOf(props, box), `fill="url(#${id})"`)
  }

  const slider = ({box, props}: Drawn): string => {
    const {value = 0, minimumValue = 0, maximumValue = 1, minimumTrackTintColor, maximumTrackTintColor, thumbTintColor} = props
    const at = box.x + box.width * Math.min(1, Math.max(0, (value - minimumValue) / (maximumValue - minimumValue || 1)))
    const y = box.y + box.height / 2 - 2
    return (
      rect({x: box.x, y, width: box.width, height: 4}, 2, paint(maximumTrackTintColor ?? 0xff888888)) +
      rect({x: box.x, y, width: at - box.x, height: 4}, 2, paint(minimumTrackTintColor ?? 0xff0a84ff)) +
      `<circle cx="${at}" cy="${y + 2}" r="7" ${paint(thumbTintColor ?? 0xffffffff)}/>`
    )
  }

  const toggle = ({box, props}: Drawn): string => {
    const isOn = props.value ?? props.on ?? false
    const track = isOn ? (props.onTintColor ?? props.trackColorForTrue ?? 0xff34c759) : (props.tintColor ?? props.trackColorForFalse ?? 0xff787880)
    const radius = box.height / 2
    return (
      rect(box, radius, paint(track)) +
      `<circle cx="${isOn ? box.x + box.width - radius : box.x + radius}" cy="${box.y + radius}" r="${radius - 2}" ${paint(props.thumbTintColor ?? 0xffffffff)}/>`
    )
  }

  /** iOS blurs the content below, Android only covers it with a translucent colour. */
  const blurView = async ({box, props}: Drawn, clip: string): Promise<string> => {
    const isDark = props.tint === 'dark'
    const colour = rect(
      box,
      radiusOf(props, box),
      `fill="${isDark ? '#191919' : '#f9f9f9'}" fill-opacity="${((props.intensity ?? 50) / 100) * (isDark ? 0.69 : 0.78)}"`,
    )
    if (phone.os === 'android') return colour
    const blur = define(id => `<filter id="${id}" x="0" y="0" width="1" height="1"><feGaussianBlur stdDeviation="${(props.intensity ?? 50) / 5}"/></filter>`)
    const below = `data:image/png;base64,${(await render(1)).toString('base64')}`
    return `<g clip-path="url(#${clip})"><image width="${width}" height="${height}" filter="url(#${blur})" href="${below}"/></g>${colour}`
  }

  for (const view of sceneOf(phone)) {
    const {node, props, box, visible, opacity} = view
    if (visible.width <= 0 || visible.height <= 0) continue
    const clip = define(id => `<clipPath id="${id}">${rect(visible, 0, '')}</clipPath>`)
    const radius = radiusOf(props, box)
    const border = props.borderWidth ?? 0
    const elements: string[] = []
    if (typeof props.backgroundColor === 'number') elements.push(rect(box, radius, paint(props.backgroundColor)))
    if (node.view.endsWith('LinearGradient')) elements.push(gradient(view))
    if (node.view.includes('Image')) elements.push(await image(view, clip))
    if (node.view.includes('ExpoBlur')) elements.push(await blurView(view, clip))
    if (node.view.endsWith('Switch')) elements.push(toggle(view))
    if (node.view === 'RNCSlider') elements.push(slider(view))
    if (node.view.startsWith('RNSVGSvgView')) elements.push(svgOf(node, box, define))
    if (border > 0)
      elements.push(
        rect(
          {x: box.x + border / 2, y: box.y + border / 2, width: box.width - border, height: box.height - border},
          Math.max(0, radius - border / 2),
          `fill="none" stroke-width="${border}" ${paint(props.borderColor ?? 0xff000000, 'stroke')}`,
        ),
      )
    if (isText(node) || isInput(node)) elements.push(letters(view))
    if (elements.length > 0) parts.push(`<g clip-path="url(#${clip})" opacity="${number(opacity)}">${elements.join('')}</g>`)
  }
  // The system bars and the keyboard.
  const grey = 'fill="#808080" fill-opacity="0.35"'
  const {isLight, isHidden} = statusBarOf(phone)
  const clock = phone.fonts.get()
  fonts.add(clock.file)
  if (!isHidden)
    parts.push(
      `<text x="24" y="${insets.top / 2 + 6}" font-family="${clock.family}" font-weight="700" font-size="12" fill="${isLight ? '#fff' : '#000'}">9:41</text>`,
    )
  parts.push(rect({x: 0, y: height - insets.bottom, width, height: insets.bottom}, 0, grey))
  if (phone.keyboard.height > 0) parts.push(rect({x: 0, y: height - phone.keyboard.height, width, height: phone.keyboard.height}, 0, 'fill="#c8ccd2"'))

  writeFileSync(file, await render(2))
}

const LOOKS = [
  ['strokeWidth', 'stroke-width'],
  ['fillOpacity', 'fill-opacity'],
  ['strokeOpacity', 'stroke-opacity'],
] as const

const SHAPES: Record<string, string[]> = {
  Path: ['d'],
  Rect: ['x', 'y', 'width', 'height', 'rx', 'ry'],
  Circle: ['cx', 'cy', 'r'],
  Ellipse: ['cx', 'cy', 'rx', 'ry'],
  Line: ['x1', 'y1', 'x2', 'y2'],
}

/** Removes duplicate SVG attributes, such as two opacities. The last one wins. */
const withoutDuplicates = (attributes: string) =>
  [...new Map([...attributes.matchAll(/([\w-]+)="[^"]*"/g)].map(found => [found[1], found[0]])).values()].join(' ')

/** Converts the native views of an SVG back to markup. */
function svgOf(root: ShadowNode, box: Box, define: (make: (id: string) => string) => string): string {
  const named = new Map<string, string>()
  const brush = (value: Loose, name: string, inherited?: Loose): string => {
    const {type, payload, brushRef} = value ?? {}
    if (type === 1) return `${name}="url(#${named.get(brushRef)})"`
    if (type === 2) return paint(inherited, name)
    return type === 0 || typeof payload === 'number' ? paint(payload, name) : ''
  }
  const markupOf = (node: ShadowNode): string => {
    const {props} = node
    const kind = node.view.slice('RNSVG'.length)
    const own = new Set<string>(props.propList ?? []) // other properties are inherited
    const style = [
      own.has('fill') ? (props.fill ? brush(props.fill, 'fill', root.props.color) : 'fill="none"') : '',
      own.has('stroke') ? (props.stroke ? brush(props.stroke, 'stroke', root.props.color) : 'stroke="none"') : '',
      ...LOOKS.map(([from, to]) => (own.has(from) ? `${to}="${props[from]}"` : '')),
      props.opacity === undefined ? '' : `opacity="${props.opacity}"`,
      props.fillRule === 0 ? 'fill-rule="evenodd"' : '',
      props.strokeLinecap === 1 ? 'stroke-linecap="round"' : '',
      props.strokeLinejoin === 1 ? 'stroke-linejoin="round"' : '',
      props.matrix ? `transform="matrix(${props.matrix.join(' ')})"` : '',
    ].join(' ')
    const attributes = withoutDuplicates(style)
    const shape = SHAPES[kind]
    if (shape) return `<${kind.toLowerCase()} ${shape.map(name => (props[name] === undefined ? '' : `${name}="${props[name]}"`)).join(' ')} ${attributes}/>`
    if (kind === 'LinearGradient' || kind === 'RadialGradient') {
      const stops: string[] = []
      for (let at = 0; at < (props.gradient?.length ?? 0); at += 2)
        stops.push(`<stop offset="${props.gradient[at]}" ${paint(props.gradient[at + 1], 'stop-color').replace('stop-color-opacity', 'stop-opacity')}/>`)
      const ends = ['x1', 'y1', 'x2', 'y2', 'cx', 'cy', 'r'].map(name => (props[name] === undefined ? '' : `${name}="${props[name]}"`)).join(' ')
      const units = props.gradientUnits === 1 ? 'gradientUnits="userSpaceOnUse"' : ''
      const tag = kind === 'LinearGradient' ? 'linearGradient' : 'radialGradient'
      named.set(
        props.name,
        define(id => `<${tag} id="${id}" ${ends} ${units}>${stops.join('')}</${tag}>`),
      )
      return ''
    }
    if (['ClipPath', 'Mask', 'Marker', 'Pattern', 'Symbol', 'Filter'].includes(kind)) return ''
    return `<g ${attributes}>${node.children.map(markupOf).join('')}</g>`
  }
  const {minX = 0, minY = 0, vbWidth, vbHeight, align = 'xMidYMid', meetOrSlice = 0} = root.props
  const view =
    vbWidth > 0
      ? `viewBox="${minX} ${minY} ${vbWidth} ${vbHeight}" preserveAspectRatio="${align === 'none' ? 'none' : `${align} ${meetOrSlice === 1 ? 'slice' : 'meet'}`}"`
      : ''
  return `<svg x="${box.x}" y="${box.y}" width="${box.width}" height="${box.height}" ${view}>${root.children.map(markupOf).join('')}</svg>`
}
