/*
 * Exports the Android bundle into dist-android and passes a failure to explain.
 */
import { exportApplication } from './buildWeb.mjs';
import { explain, step } from './run.mjs';

try {
  await step('Building the bundle for Android', () => exportApplication('android', 'dist-android'));
} catch (error) {
  explain(error);
}
