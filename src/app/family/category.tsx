export { FamilyCategoryScreen as default } from '@/family/catalog/category/category-screen'
