/*
 * Renders a fixed Arabic greeting, "hello", without reading state or parameters.
 */
import { Text } from '../components/Text';
export default () => <Text className="font-semibold text-primary-600">مرحبا</Text>;
