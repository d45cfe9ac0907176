/*
 * Builds a fixed list of accounts by laying each one's own fields over a common set of defaults.
 * `user` spreads `more` last, so a field given there replaces the default whole instead of merging
 * with it. The number becomes the last digit of a UUID, so it must be a single digit and differ
 * between accounts.
 */
import type {SeedUser} from './types.ts'

// The seeded accounts. Their password is SEED_PASSWORD, except for accounts without one.

const user = (number: number, email: string, name: string, more: Partial<SeedUser> = {}): SeedUser => ({
  id: `00000000-0000-4000-8000-00000000000${number}`,
  email,
  name,
  attributes: {},
  password: 'seed',
  entitlement: 'free',
  signUpProvider: 'COGNITO',
  mustResetPassword: false,
  deletion: null,
  identities: [],
  follows: [],
  history: [],
  statistics: null,
  ...more,
})

/**
 * Gives active follows only; an inactive one has to be written out, as in the first account.
 */
const follows = (...ids: string[]): SeedUser['follows'] => ids.map(seriesID => ({seriesID, status: 'active'}))
/**
 * The series is the first four characters of the episode id: '1002045' belongs to '1002'.
 */
const heard = (episodeID: string, percentageCompleted: number) => ({episodeID, seriesID: episodeID.slice(0, 4), percentageCompleted})

const nightOwl: SeedUser['statistics'] = {
  totalMinutesListened: 1234,
  totalEpisodesCompleted: 56,
  mostActiveListeningTimeOfDay: 'night owl',
  mostListenedGenre: 'True Crime',
  firstShowID: '1005',
  topShowIDs: ['1007', '1001', '1024', '1019'],
}

/**
 * An `externalID` has the form that `subjectOf` in access.ts builds, so it has to change with the
 * account's email. The generated follows of the second account run from 1014 to 1030, which makes
 * 21 with the four before them.
 */
export const seed: SeedUser[] = [
  user(1, 'free@example.com', 'Frida Free', {
    follows: [...follows('1001', '1002', '1003'), {seriesID: '1007', status: 'inactive'}],
    history: [
      heard('1001011', 55),
      heard('1002045', 40),
      heard('1002044', 0),
      heard('1002043', 94.9),
      heard('1002042', 95),
      heard('1002041', 100),
      heard('1003001', 20),
      heard('1007903', 30),
    ],
  }),
  user(2, 'plus@example.com', 'Paula Plus', {
    entitlement: 'brimolaPlus',
    attributes: {birthdate: '1988-04-12', gender: 'female', phone_number: '+12025550142'},
    follows: follows('1001', '1005', '1006', '1009', ...Array.from({length: 17}, (_, index) => String(1014 + index))),
    history: [heard('1005001', 60), heard('1006004', 30), ...Array.from({length: 8}, (_, index) => heard(`100100${8 - index}`, 100))],
    statistics: nightOwl,
  }),
  user(3, 'new@example.com', 'Nils New'),
  user(4, 'reset@example.com', 'Rita Reset', {mustResetPassword: true}),
  user(5, 'google@example.com', 'Gail Google', {
    password: null,
    signUpProvider: 'Google',
    identities: [{provider: 'Google', externalID: 'google-google@example.com', usedForSignUp: true}],
  }),
  user(6, 'leaving@example.com', 'Leo Leaving', {deletion: 'deleting'}),
  user(7, 'linked@example.com', 'Lina Linked', {
    attributes: {birthdate: '2001-12-31', gender: 'nonBinary'},
    identities: [{provider: 'SignInWithApple', externalID: 'apple-linked@example.com', usedForSignUp: false}],
    follows: follows('1002'),
  }),
]
