import {View} from 'react-native'
import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT, calculateContentCardHeight, transformRawCards} from '#/catalogue/contentCards/contentCards'
import type {ContentCard} from '#/data/store/slices/brazeContentCards'
import {WithUser} from './episode'

const card = (id: string, type: string, extras: object = {}) => ({
  id,
  type,
  url: 'https://example.com',
  title: 'The case is closed',
  cardDescription: 'All six parts are out. Nobody will tell you who has the lid.',
  extras: {screen: CONTENT_CARD_PLACEMENT.HOME, row: '0', ...extras},
})
const kinds: [string, object[]][] = [
  ['Classic', [card('1', 'Classic'), card('2', 'Classic', {dismissible: 'true', background_color: '#43170F'})]],
  ['Text', [card('3', 'Classic', {hide_image: 'true', height: '90'})]],
  ['Captioned', [card('4', 'Captioned'), card('5', 'Captioned', {background_color: '#2F7D69'})]],
  ['Picture', [card('6', 'ImageOnly')]],
]

const Row = ({cards}: {cards: ContentCard[]}) => (
  <BrazeContentCardsCarousel contentCards={cards} height={Math.max(...cards.map(one => calculateContentCardHeight(one)))} />
)

export const sections = [
  {
    title: 'Promotional cards',
    render: () => (
      <WithUser>
        <View>
          {kinds.map(([kind, cards]) => (
            <Row key={kind} cards={transformRawCards(cards).compendium[CONTENT_CARD_PLACEMENT.HOME] ?? []} />
          ))}
        </View>
      </WithUser>
    ),
  },
]
