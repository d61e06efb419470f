import { type PlatformPermission, PlatformPermissionChecker } from '@quorvelane/domain/platformPermissions';
import { QueryClientProvider } from '@tanstack/react-query';
import { render } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { StepUpProvider, type StepUpRequester } from '#/components/permissions/stepUp';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { PlatformPermissionCheckerContext } from '#/library/permissions/platformPermissionChecker';
import { queryClient } from '#/library/signedIn/queryClient';
import { windowMetrics } from './windowMetrics';

type Options = {
  may?: readonly PlatformPermission[];
  /** Answers the question for the second factor, which is asked before every change that needs one. */
  stepUp?: StepUpRequester;
};

/** Shows a part of the operators' console to an operator with these rights. */
export const showConsole = (part: ReactNode, { may = [], stepUp = async () => true }: Options = {}) => {
  queryClient.clear();
  const resolved: Record<string, Record<string, boolean>> = {};
  for (const { on, action } of may) resolved[on] = { ...resolved[on], [action]: true };
  const checker = new PlatformPermissionChecker({ userId: 'operator', roles: [], resolved });
  const around = (children: ReactNode) => (
    <QueryClientProvider client={queryClient}>
      <SafeAreaProvider initialMetrics={windowMetrics}>
        <LocaleProvider locale="ar-SY-u-nu-latn">
          <StepUpProvider request={stepUp}>
            <PlatformPermissionCheckerContext value={checker}>{children}</PlatformPermissionCheckerContext>
          </StepUpProvider>
        </LocaleProvider>
      </SafeAreaProvider>
    </QueryClientProvider>
  );
  const { rerender } = render(around(part));
  // A layer that leaves takes presses from the page until its animation has ended: it never does here.
  return { user: userEvent.setup({ pointerEventsCheck: 0 }), show: (next: ReactNode) => rerender(around(next)) };
};
