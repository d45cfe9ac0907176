import {everywhere} from '../support/phones'
import {signIn} from '../support/roads'

everywhere('a user signs in and sees Home', ({me}) => signIn(me))
