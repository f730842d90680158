export { PlaceholderTab as default } from '@/placeholder/placeholder-tab'
