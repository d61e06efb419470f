import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { useState } from 'react';
import { editorSeedAction, samePermissions, scopeNarrowAction } from './invitePermissions';

type Options = {
  roles: readonly string[];
  /** The invitation's current permissions; the same object until they change. */
  base: PermissionFormValues | null;
  editable: boolean;
  /** The edited permissions; absent until they are changed. */
  edited: PermissionFormValues | undefined;
  onEdit: (values: PermissionFormValues) => void;
};

/** Keeps the editor up to date with an invitation that others may edit at the same time. */
export const useInvitePermissionEdits = ({ roles, base, editable, edited, onEdit }: Options) => {
  const [seed, setSeed] = useState({ from: base, count: 0 });
  const [wasEditable, setWasEditable] = useState(editable);
  const [isDiscarded, setIsDiscarded] = useState(false);
  const isAsSeeded = (values: PermissionFormValues) => samePermissions(roles, values, seed.from);
  const dirty = edited !== undefined && !isAsSeeded(edited);

  const matchesBase = samePermissions(roles, edited, base);
  const action = editorSeedAction({ base, seededFrom: seed.from, dirty, matchesBase });
  if (action === 'reseed') setSeed({ from: base, count: seed.count + 1 });
  if (action === 'adopt') setSeed({ from: base, count: seed.count });

  if (wasEditable !== editable) {
    setWasEditable(editable);
    setIsDiscarded(scopeNarrowAction({ wasEditable, editable, dirty }) === 'discard_and_tell');
  }
  return {
    dirty,
    /** The editor's React key, which changes when it must start over. */
    editorKey: seed.count,
    editor: {
      initialFormValues: seed.from ?? undefined,
      // The editor also reports its initial values, which are no edit.
      onChange: (values: PermissionFormValues) => {
        if (edited !== undefined || !isAsSeeded(values)) onEdit(values);
      },
    },
    /** Whether somebody else has changed the permissions that are being edited. */
    isOutrun: action === 'notice',
    /** Whether edits were lost because the user may no longer change permissions. */
    isDiscarded,
  };
};
