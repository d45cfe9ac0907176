import yoga, {
  Align,
  BoxSizing,
  Direction,
  Display,
  Edge,
  Errata,
  FlexDirection,
  Gutter,
  Justify,
  Overflow,
  PositionType,
  Wrap,
  type Node as YogaNode,
} from 'yoga-layout'
import type {Loose} from './engine'

export type {YogaNode}

type Props = Record<string, Loose>

const config = yoga.Config.create()
config.setErrata(Errata.All) // like React Native
config.setPointScaleFactor(3)

export const createYogaNode = () => yoga.Node.create(config)

const ALIGN: Props = {
  auto: Align.Auto,
  'flex-start': Align.FlexStart,
  center: Align.Center,
  'flex-end': Align.FlexEnd,
  stretch: Align.Stretch,
  baseline: Align.Baseline,
  'space-between': Align.SpaceBetween,
  'space-around': Align.SpaceAround,
  'space-evenly': Align.SpaceEvenly,
}
const JUSTIFY: Props = {
  'flex-start': Justify.FlexStart,
  center: Justify.Center,
  'flex-end': Justify.FlexEnd,
  'space-between': Justify.SpaceBetween,
  'space-around': Justify.SpaceAround,
  'space-evenly': Justify.SpaceEvenly,
}
const DIRECTION: Props = {
  column: FlexDirection.Column,
  'column-reverse': FlexDirection.ColumnReverse,
  row: FlexDirection.Row,
  'row-reverse': FlexDirection.RowReverse,
}
const WRAP: Props = {nowrap: Wrap.NoWrap, wrap: Wrap.Wrap, 'wrap-reverse': Wrap.WrapReverse}

/** The suffixes of style properties for the edges of a box. */
const EDGES: [string, Edge][] = [
  ['', Edge.All],
  ['Horizontal', Edge.Horizontal],
  ['Inline', Edge.Horizontal],
  ['Vertical', Edge.Vertical],
  ['Block', Edge.Vertical],
  ['Left', Edge.Left],
  ['Right', Edge.Right],
  ['Top', Edge.Top],
  ['BlockStart', Edge.Top],
  ['Bottom', Edge.Bottom],
  ['BlockEnd', Edge.Bottom],
  ['Start', Edge.Start],
  ['InlineStart', Edge.Start],
  ['End', Edge.End],
  ['InlineEnd', Edge.End],
]

type Apply = (node: YogaNode, value: Loose) => void
const styles: Record<string, Apply> = {
  width: (node, value) => node.setWidth(value ?? 'auto'),
  height: (node, value) => node.setHeight(value ?? 'auto'),
  minWidth: (node, value) => node.setMinWidth(value),
  minHeight: (node, value) => node.setMinHeight(value),
  maxWidth: (node, value) => node.setMaxWidth(value),
  maxHeight: (node, value) => node.setMaxHeight(value),
  aspectRatio: (node, value) => node.setAspectRatio(ratio(value)),
  flex: (node, value) => node.setFlex(value),
  flexGrow: (node, value) => node.setFlexGrow(value),
  flexShrink: (node, value) => node.setFlexShrink(value),
  flexBasis: (node, value) => node.setFlexBasis(value ?? 'auto'),
  flexDirection: (node, value) => node.setFlexDirection(DIRECTION[value] ?? FlexDirection.Column),
  flexWrap: (node, value) => node.setFlexWrap(WRAP[value] ?? Wrap.NoWrap),
  alignItems: (node, value) => node.setAlignItems(ALIGN[value] ?? Align.Stretch),
  alignSelf: (node, value) => node.setAlignSelf(ALIGN[value] ?? Align.Auto),
  alignContent: (node, value) => node.setAlignContent(ALIGN[value] ?? Align.FlexStart),
  justifyContent: (node, value) => node.setJustifyContent(JUSTIFY[value] ?? Justify.FlexStart),
  position: (node, value) =>
    node.setPositionType(value === 'absolute' ? PositionType.Absolute : value === 'static' ? PositionType.Static : PositionType.Relative),
  display: (node, value) => node.setDisplay(value === 'none' ? Display.None : value === 'contents' ? Display.Contents : Display.Flex),
  overflow: (node, value) => node.setOverflow(value === 'scroll' ? Overflow.Scroll : value === 'hidden' ? Overflow.Hidden : Overflow.Visible),
  boxSizing: (node, value) => node.setBoxSizing(value === 'content-box' ? BoxSizing.ContentBox : BoxSizing.BorderBox),
  gap: (node, value) => node.setGap(Gutter.All, value),
  rowGap: (node, value) => node.setGap(Gutter.Row, value),
  columnGap: (node, value) => node.setGap(Gutter.Column, value),
  borderWidth: (node, value) => node.setBorder(Edge.All, value),
}
for (const [name, edge] of EDGES) {
  styles[`margin${name}`] = (node, value) => node.setMargin(edge, value)
  styles[`padding${name}`] = (node, value) => node.setPadding(edge, value)
  if (name) styles[`border${name}Width`] = (node, value) => node.setBorder(edge, value)
  const inset = ['Left', 'Right', 'Top', 'Bottom', 'Start', 'End'].includes(name) ? name.toLowerCase() : `inset${name}`
  styles[inset] = (node, value) => node.setPosition(edge, value)
}

function ratio(value: unknown): number | undefined {
  if (typeof value !== 'string') return typeof value === 'number' ? value : undefined
  const [width = 0, height = 1] = value.split('/').map(Number)
  return width / height
}

/** Applies the style properties that have changed. */
export function applyStyle(node: YogaNode, next: Props, last: Props = {}): void {
  for (const name in next) if (next[name] !== last[name]) styles[name]?.(node, next[name] ?? undefined)
  for (const name in last) if (!(name in next)) styles[name]?.(node, undefined)
}

export const calculate = (root: YogaNode, width: number, height: number) => root.calculateLayout(width, height, Direction.LTR)
