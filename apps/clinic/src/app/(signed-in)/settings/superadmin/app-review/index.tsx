/*
 * Requests its screen by a string, so only `ConsoleScreen` is imported here.
 */
import { ConsoleScreen } from '#/screens/superadmin/ConsoleScreen';

export default () => <ConsoleScreen name="SuperadminAppReviewScreen" />;
