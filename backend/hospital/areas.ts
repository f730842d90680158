export { addMedicalOrder, addMedicalOrders } from './sample-work-orders'
export { medicalOrders } from './work-orders'
