/*
 * Renders the bridge beneath a changing permission checker and records `viewerMemberId$` after
 * each step: one clinic, another, none, the first again, and finally after unmounting, when it
 * must be null.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { PermissionCheckerContext } from './permissionChecker';
import { ViewerMemberBridge, viewerMemberId$ } from './viewerMember';

it('names the viewer as the open clinic knows them, and nobody outside of one', () => {
  const inClinic = (memberId?: string) => (
    <PermissionCheckerContext value={memberId ? ({ memberId } as PermissionChecker) : null}>
      <ViewerMemberBridge />
    </PermissionCheckerContext>
  );
  const { rerender, unmount } = render(inClinic('rana in Homs'));
  // The value can be read straight after rendering because the bridge writes it in a layout
  // effect, which has run by the time `render` returns.
  const seen = [viewerMemberId$.peek()];
  for (const memberId of ['rana in Hama', undefined, 'rana in Homs']) {
    rerender(inClinic(memberId));
    seen.push(viewerMemberId$.peek());
  }
  unmount();
  expect([...seen, viewerMemberId$.peek()]).toEqual(['rana in Homs', 'rana in Hama', null, 'rana in Homs', null]);
});
