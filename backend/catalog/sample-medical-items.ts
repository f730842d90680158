import type { ItemMeta } from '@/domain/catalog/catalog-item'
import { type SampleItem, shelf } from './shelf'

const ESCORT = ['陪诊员']
const NURSE = ['护士执业证']

const nursing = { category_id: 2, biz_block: 2, cert_types: NURSE }

type Notes = Required<Pick<ItemMeta, 'risk_level' | 'order_required' | 'contraindication'>>

const notes = (
  risk_level: Notes['risk_level'],
  order_required: Notes['order_required'],
  contraindication: string,
): Notes => ({ risk_level, order_required, contraindication })

const CONSENTS = {
  low: '服务前会再次核对老人的身份和身体状况；如有不适，请随时告知服务人员。',
  medium: '操作前由护士现场评估；可能出现轻微疼痛、渗血或皮肤反应，护士会及时处理并告知家属。',
  high: '属侵入性操作，可能出现出血、感染、管路移位或误吸；须凭有效医嘱执行。',
}

const harmless = notes('low', 'none', '急症或意识不清的老人请直接拨打 120')

const notesByItem: Record<string, Notes> = {
  出院首日居家安顿: notes('low', 'suggest', '出院医嘱要求继续住院观察者'),
  '术后康复过渡护理（7天）': notes('medium', 'suggest', '伤口感染、持续发热者请先复诊'),
  慢病专项月度管理服务: notes('low', 'suggest', '慢病急性发作期'),
  伤口换药: notes('medium', 'suggest', '大面积感染、活动性出血的伤口'),
  压疮伤口护理: notes('medium', 'suggest', '深达骨面或伴全身感染的压疮'),
  '鼻饲管（胃管）护理': notes('high', 'must', '食管静脉曲张、鼻腔或食管梗阻'),
  导尿管护理: notes('high', 'must', '急性尿道炎、尿道损伤'),
  造口护理: notes('medium', 'suggest', '造口坏死、大量出血'),
  吸痰护理: notes('high', 'must', '严重缺氧、颅底骨折'),
  皮下注射: notes('high', 'must', '对所用药物过敏、注射部位感染'),
  静脉采血送检: notes('high', 'must', '凝血功能严重障碍'),
  雾化吸入护理: notes('medium', 'suggest', '对所用药物过敏、自发性气胸'),
  '静脉输液（院内）': notes('high', 'must', '严重心功能不全者须由医生评估'),
}

/** What the family reads before it books care of the medical page. */
function medicalMeta({ name, biz_group, description, is_away }: SampleItem): ItemMeta {
  const about = notesByItem[name] ?? harmless
  return {
    tab_key: biz_group,
    ...about,
    // What leads away from home is no visit to it.
    service_form: name.includes('院内') ? 'inhouse' : is_away ? undefined : 'onsite',
    long_term_care: biz_group === 'ltci',
    description: `服务内容：${description}。`,
    consent_note: CONSENTS[about.risk_level],
  }
}

export const medicalItems: SampleItem[] = [
  ...shelf({ ...nursing, biz_group: 'solo', cert_types: ESCORT }, [
    ['三甲医院陪诊（半天）', 198, 240, '挂号取号、陪同候诊检查、取药、复述医嘱'],
    ['三甲医院陪诊（全天）', 328, 480, '多科室陪诊、检查陪同、用餐照顾、就诊记录'],
    ['代问诊取药', 128, 180, '携病历代问诊、取药、用药说明'],
    ['检查报告代取', 88, 120, '凭授权代取报告、影像资料、当日送达'],
  ]),
  ...shelf({ ...nursing, biz_group: 'postop', is_medical: true }, [
    ['出院首日居家安顿', 258, 180, '护送回家、床位布置、用药核对、照护要点交接', '血压计、血氧仪'],
    ['术后康复过渡护理（7天）', 1280, 60, '每日上门、伤口观察、功能锻炼', '换药包、血压计'],
    ['慢病专项月度管理服务', 398, 60, '每周随访、指标监测、用药管理', '血压计、血糖试纸'],
  ]),
  ...shelf({ ...nursing, biz_group: 'ltci' }, [
    ['生命体征监测', 38, 20, '体温、脉搏、呼吸、血压、记录台账', '血压计、测量记录台账'],
    ['血糖血氧监测', 42, 20, '指尖血糖、血氧饱和度、异常提醒', '血糖试纸、血氧仪'],
    ['用药提醒核对', 30, 20, '核对医嘱、按时提醒、观察反应'],
    ['药品整理', 35, 30, '清理过期药品、分装药盒、制作用药表'],
    ['压疮预防护理', 58, 40, '皮肤评估、减压摆位、皮肤保护', '翻身枕、体位垫'],
    ['导管观察护理', 52, 30, '管路固定检查、周围皮肤清洁、异常报告', '一次性手套'],
  ]),
  ...shelf({ ...nursing, biz_group: 'medical', is_medical: true }, [
    ['伤口换药', 138, 45, '伤口评估、清洁消毒、更换敷料', '换药包、无菌纱布、碘伏棉签'],
    ['压疮伤口护理', 188, 60, '创面评估、清创换药、减压指导', '换药包、无菌纱布'],
    ['鼻饲管（胃管）护理', 198, 60, '更换胃管、固定、喂养指导', '鼻饲注射器、鼻饲固定贴'],
    ['导尿管护理', 198, 60, '更换导尿管、会阴消毒、拔管指导', '无菌导尿包、医用手套'],
    ['造口护理', 178, 60, '造口评估、更换造口袋、皮肤护理', '造口护理包、造口测量尺'],
    ['吸痰护理', 168, 45, '叩背排痰、吸痰、血氧监测', '吸痰管、生理盐水、血氧仪'],
    ['皮下注射', 98, 30, '核对医嘱药品、注射、观察反应', '医用手套、碘伏棉签'],
    ['静脉采血送检', 118, 30, '采血、标本送检、报告回传', '医用手套、碘伏棉签'],
    ['雾化吸入护理', 98, 40, '核对药品、雾化、排痰指导'],
    ['静脉输液（院内）', 128, 120, '医生评估、输液、全程观察'],
  ]),
].map((item) => ({ ...item, item_meta: medicalMeta(item) }))
