import { account } from './account'
import { chiller } from './chiller'
import { common } from './common'
import { deviceCloud } from './deviceCloud'
import { fanCoil } from './fanCoil'
import { heatPump } from './heatPump'
import { lift } from './lift'
import { powerPlant } from './powerPlant'
import { zef } from './zef'

export const endpoints = {
  ...account,
  ...common,
  ...zef,
  ...heatPump,
  ...fanCoil,
  ...chiller,
  ...lift,
  ...powerPlant,
  ...deviceCloud,
}

export type EndpointName = keyof typeof endpoints
