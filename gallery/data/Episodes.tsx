import {useEffect, useState} from 'react'
import {decode, htmlToText} from '#/core/text'
import {fetchEpisodesBySeries, useNextSequentialEpisode} from '#/data/api/episodes'
import {useContinueListeningCard} from '#/data/api/listeningHistory'
import {getEpisodeImage} from '#/data/content/artwork'
import {formatDescription, formatDuration, formatReleaseDate, getDurationDisplay} from '#/data/content/displayTexts'
import {getMediaUrl, isEpisodeExclusive, MEDIA_TYPE} from '#/data/content/media'
import type {Episode, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getEpisodesWithOffset} from '#/data/graphql/documents/content'
import {getUserId} from '#/data/session/currentUser'
import {useCustomerEntitlement} from '#/data/store/useCustomerEntitlement'
import {Button, Chapter, Facts} from './Facts'

// Holds one episode of each kind.
const SHOW = '1006'

const COLUMNS = ['id', 'title', 'audio', 'Dolby Atmos', 'video', 'length', 'date', 'picture', 'description']

function row(episode: Episode, isBrimolaPlus: boolean): string[] {
  const stream = (mediaType: 'audio' | 'atmos' | 'video') => new URL(getMediaUrl({episode, isBrimolaPlus, mediaType})?.url ?? 'about:none').pathname
  const image = getEpisodeImage({episode, images: episode.images, width: 300, cloudinaryID: 'brimola'})
  return [
    episode.id,
    decode(episode.title),
    isEpisodeExclusive({episode}) && !isBrimolaPlus ? 'plus only' : stream(MEDIA_TYPE.AUDIO),
    stream(MEDIA_TYPE.ATMOS),
    stream(MEDIA_TYPE.VIDEO),
    getDurationDisplay(formatDuration(episode.duration, episode.durationPlus, isBrimolaPlus)) ?? '',
    formatReleaseDate(episode, isBrimolaPlus) ?? '',
    typeof image === 'object' ? new URL(image.uri).pathname : 'built in',
    htmlToText(formatDescription(episode.description, episode.descriptionPlus, isBrimolaPlus)),
  ]
}

/** What the listener's tier makes of each kind of episode. */
export function Episodes() {
  const {isPlusUser} = useCustomerEntitlement()
  const [episodes, setEpisodes] = useState<Episode[]>([])

  useEffect(() => {
    void fetchEpisodesBySeries({seriesID: SHOW}).then(page => setEpisodes(page?.items ?? []))
  }, [])

  return (
    <Chapter title="Episodes">
      <table>
        <thead>
          <tr>
            {COLUMNS.map(name => (
              <th key={name}>{name}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {episodes.map(episode => (
            <tr key={episode.id}>
              {row(episode, isPlusUser).map((text, column) => (
                <td key={COLUMNS[column]}>{text}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </Chapter>
  )
}

/** Where the listener stands in a show that is heard in order. */
export function Heard() {
  const seriesID = '1001'
  const {history, loading} = useContinueListeningCard({seriesID})
  const next = useNextSequentialEpisode({episodeID: history?.episode.id, seriesID, skip: !history})
  return (
    <Facts
      title="Heard"
      facts={{
        last: loading ? 'loading' : history ? `${history.episode.title}, ${history.percentageCompleted} %` : 'none',
        next: next.loading ? 'loading' : (next.episode?.title ?? 'none'),
      }}
    />
  )
}

/** Reads 100 episodes and tells how long it took from their arrival until they could be read from the store. */
export function Speed() {
  const [facts, setFacts] = useState({})
  async function measure() {
    const arrivals: number[] = []
    const observer = new PerformanceObserver(list => {
      for (const entry of list.getEntries() as PerformanceResourceTiming[]) if (entry.name.endsWith('/graphql')) arrivals.push(entry.responseEnd)
    })
    observer.observe({type: 'resource'})
    const variables = {filter: {seriesID: {eq: '1009'}}, sortDirection: 'asc', sortField: 'releaseDate', limit: 100, from: 0, user: getUserId()}
    await graphqlClient.query({query: getEpisodesWithOffset, variables, fetchPolicy: 'network-only'})
    const {data} = await graphqlClient.query<{searchEpisodes: ModelConnection<Episode>}>({query: getEpisodesWithOffset, variables})
    const readable = performance.now()
    await new Promise(resolve => setTimeout(resolve, 100))
    observer.disconnect()
    setFacts({episodes: data.searchEpisodes.items?.length, 'milliseconds from arrival to reading': Math.round(readable - (arrivals.at(-1) ?? 0))})
  }
  return (
    <Facts title="Speed" facts={facts}>
      <Button name="Read 100 episodes" onPress={measure} />
    </Facts>
  )
}
