export { FamilyInvoicesScreen as default } from '@/family/orders/invoices/invoices-screen'
