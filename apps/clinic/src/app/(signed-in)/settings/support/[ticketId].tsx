export { SupportThreadScreen as default } from '#/screens/support/SupportThreadScreen';
