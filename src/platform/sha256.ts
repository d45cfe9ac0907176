import {CryptoDigestAlgorithm, digest} from 'expo-crypto'

export const sha256 = async (data: Uint8Array<ArrayBuffer>) => new Uint8Array(await digest(CryptoDigestAlgorithm.SHA256, data))
