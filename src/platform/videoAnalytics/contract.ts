import type {PlayerClient} from '../player/contract'

export type Connector = {changeVideo(data: object): void; destroy(): void}

export type UseVideoAnalytics = () => [{current: Connector | null}, (player: PlayerClient, o: {debug: boolean; data: object}) => void]
