import './devices'
import './events'
import './orders'
import './plan'
