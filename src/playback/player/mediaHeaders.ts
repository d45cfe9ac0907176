import {getJwtToken} from '#/data/session/currentUser'

type HeaderOptions = {isBrimolaPlus: boolean; userAgent: string; isAtmosTrack: boolean; adOptOut: boolean; isIos: boolean}

/** HTTP headers for the track's requests. Only Dolby Atmos streams need authorization, and only iOS plays them. */
export async function generateRequestHeader({isBrimolaPlus, userAgent, isAtmosTrack, adOptOut, isIos}: HeaderOptions): Promise<Record<string, string>> {
  return {
    ...(adOptOut && {'Sec-GPC': '1'}),
    ...(isIos && {'user-agent': userAgent}),
    ...(isIos && isAtmosTrack && isBrimolaPlus && {Authorization: `Bearer ${await getJwtToken()}`}),
  }
}
