export { setStringAsync as copyToClipboard } from 'expo-clipboard';
