export { PlaceholderHome as default } from '@/placeholder/placeholder-home'
