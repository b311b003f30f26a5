export { siteOrder as repair } from '@/features/repair/siteOrder'
