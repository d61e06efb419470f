/*
 * Gates the clone workspace by two separate permissions: reading demo accounts opens the page,
 * while creating them is only passed on as canCreate. READ is both checked and handed to the
 * frame, so the two can't differ.
 */
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { CloneWorkspace } from './CloneWorkspace';
import { CLONE_COPY } from './cloneTexts';

const READ = { on: 'demo_accounts', action: 'read' } as const;

/** Makes disguised copies of clinics. */
export function SuperadminClonePage() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title={CLONE_COPY.page.title} allowed={can(READ)} permission={READ}>
      <CloneWorkspace canCreate={can({ on: 'demo_accounts', action: 'create' })} />
    </SuperadminScreen>
  );
}
