import {errorText, warn} from '#/core/logger/logger'
import {CLOUDINARY_DOWNLOAD_EPISODE_IMAGE_WIDTH, getEpisodeImage, IMAGE_STANDARD_SIZES, type ImageSource} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {files} from '#/platform/files/files'
import type {DownloadPaths} from './paths'

// A download's pictures are fetched beside its media. A folder that is deleted meanwhile must not come back with them.

const CONNECTION_TIMEOUT_MS = 10_000

type Job = {folder: string; isWanted: boolean; jobId?: number; ended?: Promise<unknown>}
const running = new Set<Job>()

type Wanted = {options: {seriesSmallImageSize: number}}

export async function keepArtwork(episode: Episode, {options}: Wanted, {episodePath, seriesImagePath, seriesSmallImagePath}: DownloadPaths) {
  const size = options.seriesSmallImageSize
  const stopped = stopArtwork(episodePath) // of an earlier press
  const choice = {episode, images: episode.images ?? []}
  const large = getEpisodeImage({...choice, width: IMAGE_STANDARD_SIZES.MEDIUM})
  const small = getEpisodeImage({...choice, width: size, height: size, cloudinaryWidth: CLOUDINARY_DOWNLOAD_EPISODE_IMAGE_WIDTH})
  const job: Job = {folder: episodePath, isWanted: true}
  running.add(job)
  job.ended = (async () => {
    await stopped
    await keepImage(job, 'imageUrl', large, seriesImagePath)
    await keepImage(job, 'smallImageUrl', small, seriesSmallImagePath)
  })().finally(() => running.delete(job))
  await job.ended
}

/** Resolves when nothing is written any more in the folder or below it. */
export async function stopArtwork(path: string): Promise<void> {
  const stopped = [...running].filter(({folder}) => `${folder}/`.startsWith(`${path}/`))
  for (const job of stopped) {
    job.isWanted = false
    if (job.jobId) files.stopDownload(job.jobId)
  }
  await Promise.all(stopped.map(({ended}) => ended))
}

/** A download without a picture is still a download. */
async function keepImage(job: Job, name: string, source: ImageSource, toFile: string) {
  if (await files.exists(toFile)) return // from a try that was broken off; it may be on the screen already
  if (!job.isWanted) return
  const fromUrl = typeof source === 'object' ? source.uri : ''
  try {
    if (!fromUrl) throw new Error('The episode has no artwork')
    const {jobId, promise} = files.download({fromUrl, toFile, connectionTimeout: CONNECTION_TIMEOUT_MS})
    job.jobId = jobId
    await promise
  } catch (failure) {
    if (!job.isWanted) return
    warn(`DownloadFile Error: ${errorText(failure)}`)
    warn(`Downloading ${name}: ${fromUrl}`)
    warn(`Downloading ${name} toFile: ${toFile}`)
  }
}
