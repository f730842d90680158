export { FamilyReviewsScreen as default } from '@/family/orders/reviews/reviews-screen'
