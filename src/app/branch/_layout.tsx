export { PlaceholderLayout as default } from '@/placeholder/placeholder-layout'
