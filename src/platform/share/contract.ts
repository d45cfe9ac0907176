export type ShareFacility = {
  open(o: {url?: string; image?: string; title?: string}): Promise<boolean> // image: a data URL; false: dismissed
  instagramStory(o: {image: string; topColor: string; bottomColor: string; appId: string}): Promise<boolean>
  rateApp(o: {appleId: string; googlePackage: string}): Promise<boolean>
}
