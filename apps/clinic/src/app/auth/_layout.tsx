export { AuthArea as default } from '#/screens/shell/AuthArea';
