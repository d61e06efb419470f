export { About as default } from '#/screens/account/about/About';
