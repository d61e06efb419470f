import type { PermissionFormValues } from '@quorvelane/domain/teamPolicies';
import { useState } from 'react';
import { editorSeedAction, samePermissions, scopeNarrowAction } from './invitePermissions';

type Options = {
  roles: readonly string[];
  /** What the invitation changes by now; the same object for as long as nothing else is known. */
  base: PermissionFormValues | null;
  editable: boolean;
  /** What the editor holds; absent until somebody changes it. */
  edited: PermissionFormValues | undefined;
  onEdit: (values: PermissionFormValues) => void;
};

/** Keeps the editor in step with an invitation that others change, too. */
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
    /** The editor's key: with another it begins anew. */
    editorKey: seed.count,
    editor: {
      initialFormValues: seed.from ?? undefined,
      // It also reports what it begins with.
      onChange: (values: PermissionFormValues) => {
        if (edited !== undefined || !isAsSeeded(values)) onEdit(values);
      },
    },
    /** Somebody else has changed them meanwhile. */
    isOutrun: action === 'notice',
    /** The right to change them was withdrawn, and what was changed here is lost. */
    isDiscarded,
  };
};
