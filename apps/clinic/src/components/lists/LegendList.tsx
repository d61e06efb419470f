export { LegendList } from '@legendapp/list/react-native';
