import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'

/** Fades the image behind it into the background. */
export const LandingGradient = () => <GradientTopDown colorTop={colors.PrimaryBackground} opacityTop={0.1} colorBottom={colors.PrimaryBackground} />
