export { WebRootLayout as default } from '../screens/shell/WebRootLayout';
