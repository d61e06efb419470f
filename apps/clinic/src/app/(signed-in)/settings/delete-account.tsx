export { DeleteAccountScreen as default } from '#/screens/account/deleteAccount/DeleteAccountScreen';
