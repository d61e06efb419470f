export { AppSettings as default } from '#/screens/account/application/AppSettings';
