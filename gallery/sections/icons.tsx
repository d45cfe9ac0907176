import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {AddCircle} from '#/design/icons/app/AddCircle'
import {AtmosInline} from '#/design/icons/app/AtmosInline'
import {AuthenticationFailed} from '#/design/icons/app/AuthenticationFailed'
import {Beta} from '#/design/icons/app/Beta'
import {Calendar} from '#/design/icons/app/Calendar'
import {Checkmark} from '#/design/icons/app/Checkmark'
import {ClearCacheIcon} from '#/design/icons/app/ClearCacheIcon'
import {Close} from '#/design/icons/app/Close'
import {DeleteDownloadsIcon} from '#/design/icons/app/DeleteDownloadsIcon'
import {Down} from '#/design/icons/app/Down'
import {Exit} from '#/design/icons/app/Exit'
import {Headphones} from '#/design/icons/app/Headphones'
import {Home} from '#/design/icons/app/Home'
import {HomeMuted} from '#/design/icons/app/HomeMuted'
import {Info} from '#/design/icons/app/Info'
import {Left} from '#/design/icons/app/Left'
import {Library} from '#/design/icons/app/Library'
import {LibraryMuted} from '#/design/icons/app/LibraryMuted'
import {LinkedCheckmark} from '#/design/icons/app/LinkedCheckmark'
import {Logout} from '#/design/icons/app/Logout'
import {PlayIcon} from '#/design/icons/app/PlayIcon'
import {Right} from '#/design/icons/app/Right'
import {Search} from '#/design/icons/app/Search'
import {SearchIcon} from '#/design/icons/app/SearchIcon'
import {SearchMuted} from '#/design/icons/app/SearchMuted'
import {Support} from '#/design/icons/app/Support'
import {AtmosBadge} from '#/design/icons/player/AtmosBadge'
import {Clock} from '#/design/icons/player/Clock'
import {Download} from '#/design/icons/player/Download'
import {Downloaded} from '#/design/icons/player/Downloaded'
import {EpisodePage} from '#/design/icons/player/EpisodePage'
import {ExplicitBadgeMini} from '#/design/icons/player/ExplicitBadgeMini'
import {FastForward} from '#/design/icons/player/FastForward'
import {FullScreen} from '#/design/icons/player/FullScreen'
import {Hifispeaker} from '#/design/icons/player/Hifispeaker'
import {Menu} from '#/design/icons/player/Menu'
import {Pause} from '#/design/icons/player/Pause'
import {PauseNoFill} from '#/design/icons/player/PauseNoFill'
import {Play} from '#/design/icons/player/Play'
import {PlayNoFill} from '#/design/icons/player/PlayNoFill'
import {PlayPlus} from '#/design/icons/player/PlayPlus'
import {Rewind} from '#/design/icons/player/Rewind'
import {Share} from '#/design/icons/player/Share'
import {ShowPage} from '#/design/icons/player/ShowPage'
import {SleepTimer} from '#/design/icons/player/SleepTimer'
import {Subtitle} from '#/design/icons/player/Subtitle'
import {VideoBadgeMini} from '#/design/icons/player/VideoBadgeMini'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {Playing} from '#/search/results/Playing'
import {breakable} from '../Specimen'

/** Each icon in its usual box, by default 24 × 24. */
const Sheet = ({icons, box = 24}: {icons: Record<string, ReactNode>; box?: number}) => (
  <View style={styles.sheet}>
    {Object.entries(icons).map(([name, icon]) => (
      <View key={name} style={styles.cell}>
        <View style={[styles.icon, {width: box, height: box}]}>{icon}</View>
        <Text textStyle="body10" style={styles.name} maxFontSizeMultiplier={1}>
          {breakable(name)}
        </Text>
      </View>
    ))}
  </View>
)

export const sections = [
  {
    title: 'Icons of navigation and status',
    render: () => (
      <Sheet
        icons={{
          Left: <Left />,
          Right: <Right />,
          Down: <Down />,
          Close: <Close />,
          Exit: <Exit width={24} height={24} />,
          Checkmark: <Checkmark />,
          LinkedCheckmark: <LinkedCheckmark />,
          AuthenticationFailed: <AuthenticationFailed />,
          Info: <Info />,
          'Info, small': <Info width={16} height={16} />,
          AddCircle: <AddCircle />,
          'AddCircle, inverted': <AddCircle color={colors.Black} colorPlus={colors.Highlight} />,
          Calendar: <Calendar />,
          Beta: <Beta />,
          Support: <Support />,
          Logout: <Logout />,
          DeleteDownloadsIcon: <DeleteDownloadsIcon />,
          ClearCacheIcon: <ClearCacheIcon />,
        }}
      />
    ),
  },
  {
    title: 'Icons of the tab bar',
    render: () => (
      <Sheet
        box={28}
        icons={{
          Home: <Home />,
          Search: <Search />,
          Library: <Library />,
          HomeMuted: <HomeMuted />,
          SearchMuted: <SearchMuted />,
          LibraryMuted: <LibraryMuted />,
        }}
      />
    ),
  },
  {
    title: 'Dolby Atmos',
    render: () => (
      <>
        <AtmosInline />
        <Sheet icons={{Headphones: <Headphones />, SearchIcon: <SearchIcon />, PlayIcon: <PlayIcon />}} />
      </>
    ),
  },
  {
    title: 'Icons of playback',
    render: () => (
      <Sheet
        box={36}
        icons={{
          Play: <Play />,
          Pause: <Pause />,
          'Pause over video': <Pause circleFill={colors.Black} circleFillOpacity={0.6} color={colors.White} />,
          PlayNoFill: <PlayNoFill />,
          PauseNoFill: <PauseNoFill />,
          PlayPlus: <PlayPlus />,
          'PlayPlus, in one colour': <PlayPlus plusColor={colors.OffWhite} />,
          Playing: <Playing />,
          'Playing, on a light card': <Playing color={colors.Pale} barsColor={colors.Black} />,
          Rewind: <Rewind />,
          FastForward: <FastForward />,
        }}
      />
    ),
  },
  {
    title: 'Icons of the player and of downloads',
    render: () => (
      <Sheet
        icons={{
          Menu: <Menu />,
          Share: <Share />,
          SleepTimer: <SleepTimer />,
          'SleepTimer, set': <SleepTimer color={colors.Highlight} />,
          Clock: <Clock />,
          EpisodePage: <EpisodePage />,
          ShowPage: <ShowPage />,
          Subtitle: <Subtitle />,
          FullScreen: <FullScreen />,
          Hifispeaker: <Hifispeaker />,
          Download: <Download />,
          Downloaded: <Downloaded />,
          ExplicitBadgeMini: <ExplicitBadgeMini />,
          VideoBadgeMini: <VideoBadgeMini />,
          AtmosBadge: <AtmosBadge />,
        }}
      />
    ),
  },
]

const styles = StyleSheet.create({
  sheet: {flexDirection: 'row', flexWrap: 'wrap'},
  cell: {width: '33.3%', alignItems: 'center', marginVertical: 10},
  icon: {alignItems: 'center', justifyContent: 'center'},
  name: {textAlign: 'center', marginTop: 6},
})
