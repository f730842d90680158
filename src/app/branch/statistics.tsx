import { consoleScreen } from '@/console/lazy-screens'

export default consoleScreen('operations', 'AdminStatisticsScreen')
