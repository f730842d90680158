export { FamilyPayContractScreen as default } from '@/family/orders/pay-methods/pay-contract-screen'
