import { HospitalPageSkeleton } from './hospital-page-skeleton'

export const AgreementsPage = () => (
  <HospitalPageSkeleton
    title="服务协议模板管理"
    description="维护医疗护理服务协议与知情同意书模板"
    icon="file-contract"
  />
)

export const ArchiveDestroyPage = () => (
  <HospitalPageSkeleton
    title="档案销毁申请"
    description="医疗档案的合规销毁申请与审批"
    icon="trash-can"
  />
)

export const ArchivePage = () => (
  <HospitalPageSkeleton
    title="档案归档&导出"
    description="医疗档案的归档管理与批量导出"
    icon="box-archive"
  />
)

export const CertAuditPage = () => (
  <HospitalPageSkeleton
    title="资质审核日志"
    description="医疗机构与医护人员的资质审核过程留痕"
    icon="clock-rotate-left"
  />
)

export const LtcCatalogPage = () => (
  <HospitalPageSkeleton
    title="长护险目录配置"
    description="维护长护险可申报的项目目录"
    icon="clipboard-list"
  />
)

export const LtcLedgerPage = () => (
  <HospitalPageSkeleton
    title="长护险工单台账"
    description="长护险工单的专项台账管理"
    icon="book-open"
  />
)

export const OrderDetailPage = () => (
  <HospitalPageSkeleton
    title="医疗工单明细"
    description="查看医疗工单的执行明细与留痕"
    icon="list-ul"
  />
)

export const PatientsPage = () => (
  <HospitalPageSkeleton title="患者档案管理" description="维护患者基本信息与医疗档案" icon="bed" />
)

export const ProvidersPage = () => (
  <HospitalPageSkeleton
    title="合作医疗机构管理"
    description="管理签约合作的医疗机构及资质档案"
    icon="hospital"
  />
)

export const RefundsPage = () => (
  <HospitalPageSkeleton
    title="退款&异常工单"
    description="处理医疗工单的退款与异常申诉"
    icon="arrow-rotate-left"
  />
)

export const RiskRulesPage = () => (
  <HospitalPageSkeleton
    title="风险等级配置"
    description="配置护理项目的风险等级与侵入性规则"
    icon="shield-halved"
  />
)

export const StaffPage = () => (
  <HospitalPageSkeleton
    title="执业医护人员管理"
    description="管理提供医疗护理服务的执业医护团队"
    icon="user-nurse"
  />
)
