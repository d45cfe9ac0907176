import {errorText, warn} from '#/core/logger/logger'
import {CLOUDINARY_DOWNLOAD_EPISODE_IMAGE_WIDTH, getEpisodeImage, IMAGE_STANDARD_SIZES, type ImageSource} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {files} from '#/platform/files/files'
import {type DownloadPaths, getLoggedPath} from './paths'

// Downloads the artwork next to an episode's media. Deleting the download stops it first: otherwise it would recreate the deleted folder.

const CONNECTION_TIMEOUT_MS = 10_000

type Job = {folder: string; isActive: boolean; jobId?: number; ended?: Promise<unknown>}
const running = new Set<Job>()

type Wanted = {options: {seriesSmallImageSize: number}}

export async function downloadArtwork(episode: Episode, {options}: Wanted, {episodePath, seriesImagePath, seriesSmallImagePath}: DownloadPaths) {
  const size = options.seriesSmallImageSize
  const stopped = stopArtwork(episodePath) // from an earlier download
  const choice = {episode, images: episode.images ?? []}
  const large = getEpisodeImage({...choice, width: IMAGE_STANDARD_SIZES.MEDIUM})
  const small = getEpisodeImage({...choice, width: size, height: size, cloudinaryWidth: CLOUDINARY_DOWNLOAD_EPISODE_IMAGE_WIDTH})
  const job: Job = {folder: episodePath, isActive: true}
  running.add(job)
  job.ended = (async () => {
    await stopped
    await downloadImage(job, 'Downloading imageUrl', large, seriesImagePath)
    await downloadImage(job, 'Downloading smallImageUrl', small, seriesSmallImagePath)
  })().finally(() => running.delete(job))
  await job.ended
}

/** Resolves once nothing writes to the folder or its subfolders any more. */
export async function stopArtwork(path: string): Promise<void> {
  const stopped = [...running].filter(({folder}) => `${folder}/`.startsWith(`${path}/`))
  for (const job of stopped) {
    job.isActive = false
    if (job.jobId) files.stopDownload(job.jobId)
  }
  await Promise.all(stopped.map(({ended}) => ended))
}

/** Failures are only logged: the episode is usable without artwork. */
async function downloadImage(job: Job, step: string, source: ImageSource, toFile: string) {
  if (await files.exists(toFile)) return // left from an interrupted attempt, and possibly on the screen already
  if (!job.isActive) return
  const fromUrl = typeof source === 'object' ? source.uri : ''
  try {
    if (!fromUrl) throw new Error('The episode has no artwork')
    const {jobId, promise} = files.download({fromUrl, toFile, connectionTimeout: CONNECTION_TIMEOUT_MS})
    job.jobId = jobId
    await promise
  } catch (failure) {
    if (!job.isActive) return
    warn(`DownloadFile Error: ${errorText(failure)}`)
    warn(`${step}: ${fromUrl}`)
    warn(`${step} toFile: ${getLoggedPath(toFile)}`)
  }
}
