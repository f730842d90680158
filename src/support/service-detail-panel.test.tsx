import { render, screen } from '@testing-library/react-native'
import { ServiceDetailPanel } from './service-detail-panel'

const ABOUT = '：由平台合作服务方提供，具体服务内容与范围以订单确认为准。'

test.each([
  ['its own notes', { tab_key: 'solo', description: '陪诊' }, { description: '别的' }, '陪诊', 2],
  ['nothing general for a described kind', { tab_key: 'solo' }, { name: '陪诊' }, '暂无', 3],
  ['the description of the item', { description: '' }, { description: '擦窗' }, '擦窗', 0],
  ['its name and kind', null, { name: '擦窗', sub_type: '保洁' }, `擦窗（保洁）${ABOUT}`, 0],
  ['its kind alone', undefined, { sub_type: '保洁' }, `本服务（保洁）${ABOUT}`, 0],
  ['no item at all', undefined, null, '暂无', 1],
])('%s', (_case, meta, item, about, gaps) => {
  render(<ServiceDetailPanel expanded meta={meta} item={item} onToggle={() => {}} />)
  expect(screen.getAllByText(about).length).toBeGreaterThan(0)
  expect(screen.queryAllByText('暂无')).toHaveLength(gaps)
})
