import type { HealthReport } from '@/api/calls/chiller'
import { handover } from '@/shell/events'

/** The health report that is being read. */
export const openedReport = handover<HealthReport>('water_preview_pdf_info')
