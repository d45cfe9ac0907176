import {everywhere} from '../support/phones'
import {signIn} from '../support/roads'

everywhere('a listener signs in and sees Home', ({me}) => signIn(me))
