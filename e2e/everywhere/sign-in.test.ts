import {signIn} from '../support/hands'
import {everywhere} from '../support/phones'

everywhere('a user signs in and sees Home', ({me}) => signIn(me))
