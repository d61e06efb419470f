/*
 * Sends the bare intake-forms address on to the patient templates.
 */
import { Redirect } from 'expo-router';

export default () => <Redirect href="/settings/intake-forms/patient" />;
