export { PlaceholderScreen as default } from '@/placeholder/placeholder-screen'
