/*
 * Renders a state with a loading action and counts the progress indicators, including those hidden
 * from screen readers.
 */
import { cleanup, render, screen } from '@testing-library/react';
import ExternalLink from 'lucide-react-native/icons/external-link';
import { afterEach, expect, it } from 'vitest';
import { NonIdealState } from './NonIdealState';

afterEach(cleanup);

it('shows one sign that its action is busy, in place of the icon', () => {
  const action = { label: 'فتح', icon: ExternalLink, isLoading: true };
  // The wrapper class matters here: it would otherwise nest the icon, where `Button` doesn't
  // replace it.
  render(<NonIdealState title="تقرير" action={action} actionIconWrapperClassName="rtl:-scale-x-100" />);
  expect(screen.getAllByRole('progressbar', { hidden: true })).toHaveLength(1);
});
