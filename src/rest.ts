import told from 'virtual:answers?rest'
import { learnShapes } from './api/answers'
import { foldSoftly } from './shell/folding'

/** What all pages need but those before anybody is signed in. It comes with the first of them. */
learnShapes(told)
foldSoftly()
