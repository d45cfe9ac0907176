/*
 * Collects the seed's show descriptions in one array: nine shows with a module of their own, then
 * two groups that arrive as lists.
 */
import {brands} from './shows/brands.ts'
import {everyWeekday} from './shows/every-weekday.ts'
import {kiln} from './shows/kiln.ts'
import {moreShows} from './shows/more.ts'
import {morningLedger} from './shows/morning-ledger.ts'
import {openWindow} from './shows/open-window.ts'
import {otterAndOwl} from './shows/otter-and-owl.ts'
import {paperLanterns} from './shows/paper-lanterns.ts'
import {smallHours} from './shows/small-hours.ts'
import {theLanternShop} from './shows/the-lantern-shop.ts'
import {theLongFerry} from './shows/the-long-ferry.ts'
import type {ShowSource} from './sources.ts'

/**
 * The two groups are spread so that the array stays flat, with one ShowSource per element.
 */
export const shows: ShowSource[] = [
  theLongFerry,
  morningLedger,
  otterAndOwl,
  paperLanterns,
  smallHours,
  openWindow,
  kiln,
  theLanternShop,
  everyWeekday,
  ...brands,
  ...moreShows,
]
