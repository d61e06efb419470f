/*
 * Renders the hook's result as text in a test clinic, and checks that it ignores another clinic's
 * preferences and updates when its own are saved.
 */
import { screen } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { saveOrganizationPreferences } from '../user/saveOrganizationPreferences';
import { useOrganizationPrimaryColor } from './useOrganizationPrimaryColor';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const Color = () => <Text>{useOrganizationPrimaryColor() ?? 'none'}</Text>;

it('follows the colour of the open clinic, and of no other', async () => {
  // Saved before the first render, so 'none' below proves that the query filters by clinic.
  await saveOrganizationPreferences(clinic.db, 'elsewhere', { primary_hex_color: '#ef4444' });
  await clinic.show(<Color />);
  await screen.findByText('none');
  await saveOrganizationPreferences(clinic.db, 'clinic', { primary_hex_color: '#3b82f6' });
  await clinic.sync();
  await screen.findByText('#3b82f6');
  // The mounted text itself has changed; nothing is rendered a second time by the test.
  expect(screen.queryByText('none')).toBeNull();
});
