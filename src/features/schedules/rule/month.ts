export * from '@/utils/days'
