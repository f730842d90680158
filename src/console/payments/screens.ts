export { AdminPaymentScreen } from './accounts/payment-screen'
export { AdminPayChannelsScreen } from './channels/pay-channels-screen'
