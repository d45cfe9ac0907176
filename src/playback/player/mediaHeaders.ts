import {getJwtToken} from '#/data/session/currentUser'

type Listening = {isBrimolaPlus: boolean; userAgent: string; isAtmosTrack: boolean; adOptOut: boolean; isIos: boolean}

/** The headers of a track's requests. Only Dolby Atmos streams ask who is listening, and only phones with iOS play them. */
export async function generateRequestHeader({isBrimolaPlus, userAgent, isAtmosTrack, adOptOut, isIos}: Listening): Promise<Record<string, string>> {
  return {
    ...(adOptOut && {'Sec-GPC': '1'}),
    ...(isIos && {'user-agent': userAgent}),
    ...(isIos && isAtmosTrack && isBrimolaPlus && {Authorization: `Bearer ${await getJwtToken()}`}),
  }
}
