export { ReviewEditScreen as default } from '@/family/orders/review/review-edit-screen'
