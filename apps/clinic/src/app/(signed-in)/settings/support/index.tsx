export { SupportInboxScreen as default } from '#/screens/support/SupportInboxScreen';
