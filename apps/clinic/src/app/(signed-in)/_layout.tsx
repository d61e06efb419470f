export { SignedInLayout as default } from '#/screens/shell/SignedInLayout';
