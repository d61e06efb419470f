/*
 * Puts the insights screen behind the right to view it and catches its loading and error states.
 */
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { useOrganization } from '#/library/user/organizationContext';
import { Insights } from './Insights';

/** The clinic's figures, for those who may see them. */
export function ProtectedInsights() {
  const { organizationId } = useOrganization();
  // The key remounts everything inside when the organization changes, so an error or scroll state
  // from one clinic doesn't carry over to the next.
  return (
    <ProtectedScreen ability={{ on: 'insights', action: 'view' }}>
      <ThemedSuspenseAndErrorBoundary key={organizationId}>
        <Insights />
      </ThemedSuspenseAndErrorBoundary>
    </ProtectedScreen>
  );
}
