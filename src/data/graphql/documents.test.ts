import {readFileSync} from 'node:fs'
import {buildSchema, executeSync, type GraphQLFieldResolver, getNullableType, isEnumType, isListType, isObjectType, parse} from 'graphql'
import {expect, test} from 'vitest'
import {type Document, documentOf} from './document'
import * as cars from './documents/cars'
import * as content from './documents/content'
import * as discovery from './documents/discovery'
import * as history from './documents/history'
import * as mutations from './documents/mutations'
import * as screens from './documents/screens'
import * as shows from './documents/shows'
import * as user from './documents/user'
import {createResponseCache} from './responseCache'
import {validateData} from './validateResponse'

const variables = {includeSelectedSeason: true}
// Makes every argument optional, so that the documents run without them.
const lenient = (text: string) => text.replaceAll('!', '')
const schema = buildSchema(lenient(readFileSync(new URL('../../../backend/schema.graphql', import.meta.url), 'utf8')))

/** Every list has one item, and every string is the name of its field. */
const resolveField: GraphQLFieldResolver<unknown, unknown> = (_record, _arguments, _context, {fieldName, returnType}) => {
  const value = (type: unknown): unknown => {
    const wanted = getNullableType(type as typeof returnType)
    if (isListType(wanted)) return [value(wanted.ofType)]
    if (isObjectType(wanted)) return {}
    if (isEnumType(wanted)) return wanted.getValues()[0]?.value
    return {Int: 1, Float: 0.5, Boolean: true}[String(wanted)] ?? fieldName
  }
  return value(returnType)
}

type Operation = {document: Document; data: object}
const operations = Object.values({...cars, ...content, ...discovery, ...history, ...user, ...mutations, ...screens, ...shows}).flatMap((text): Operation[] => {
  if (!/^\s*(query|mutation)/.test(text)) return []
  const document = documentOf(lenient(text))
  const {data} = executeSync({schema, document: parse(document.text), variableValues: variables, fieldResolver: resolveField})
  return [{document, data: JSON.parse(JSON.stringify(data))}]
})

test('valid responses stay unchanged', () => {
  for (const {document, data} of operations) expect(validateData(document.fields, data), document.name).toEqual(data)
})

test('numbers that arrive as strings become numbers', () => {
  // In shows "order" is a word.
  const toText = (name: string, value: unknown) => (typeof value === 'number' && name !== 'order' ? String(value) : value)
  const withStrings = (data: object): object => JSON.parse(JSON.stringify(data, toText))
  for (const {document, data} of operations) expect(validateData(document.fields, withStrings(data)), document.name).toEqual(data)
})

const follows = documentOf('{ follows { items { id title duration images { url } } } }').fields
const one = {id: '1', title: 'Kiln', duration: 60, images: [{url: 'a.png'}]}

test.each([
  ['nulls in a list', {items: [null, one, null]}, {items: [one]}],
  ['a list that is null', {items: null}, {items: []}],
  ['a string instead of an object', {items: ['one', one]}, {items: [one]}],
  ['numbers as strings and strings as numbers', {items: [{...one, id: 1, duration: '60'}]}, {items: [one]}],
  ['an object instead of a string', {items: [{...one, title: {en: 'Kiln'}, images: {url: 'a.png'}}]}, {items: [{...one, title: null, images: null}]}],
  ['missing fields', {items: [{id: '1'}]}, {items: [{id: '1', title: null, duration: null, images: null}]}],
])('validation corrects %s', (_fault, response, expected) => {
  expect(validateData(follows, {follows: response})).toEqual({follows: expected})
})

test.each([
  ['a string', 'Sign in to the hotel’s network'],
  ['a string instead of the requested object', {follows: 'none'}],
  ['an object instead of a list', {follows: {items: one}}],
  ['a list of something else', {follows: {items: ['one', 'two']}}],
])('validation rejects %s', (_fault, response) => {
  expect(() => validateData(follows, response)).toThrow('answered')
})

test.each([
  ['in order', operations],
  ['in reverse order', operations.toReversed()],
])('responses that arrive %s remove no fields of each other from the cache', (_title, order) => {
  const cache = createResponseCache()
  for (const {document, data} of order) cache.write(document, variables, data)
  for (const {document, data} of order) if (document.kind === 'query') expect(cache.read(document, variables), document.name).toEqual(data)
})
