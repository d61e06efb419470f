import { createContext, memo, type ReactNode, useContext, useMemo } from 'react';
import { PlainView } from '../../components/plain/PlainView';
import { useLiveQuery } from '../../library/data/liveQueries';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { getFullName } from '../../utils/getFullName';
import { mergeClasses } from '../../utils/mergeClasses';
import { DoctorFace } from './DoctorFace';
import { createBuildDoctorsQuery, createBuildUserNamesQuery } from './memberQueries';
import { hasSeveralDoctors } from './useIsMultiDoctorOrg';

/** The names behind the faces, by user; empty where one doctor does everything. */
export const BlockFacesContext = createContext<ReadonlyMap<string, string> | null>(null);

type ProviderProps = { userIds: readonly string[]; children: ReactNode };

/** Reads once for all blocks of a calendar whose they are. */
export function BlockAvatarsProvider({ userIds, children }: ProviderProps) {
  const { organizationId } = useNullableOrganization();
  const { data: doctors } = useLiveQuery(
    useMemo(() => createBuildDoctorsQuery(organizationId ?? ''), [organizationId]),
    'organization:active-doctors',
  );
  const wanted = JSON.stringify([...new Set(userIds)].sort());
  const { data: people } = useLiveQuery(
    useMemo(() => createBuildUserNamesQuery(JSON.parse(wanted)), [wanted]),
    'calendar:faces',
  );
  const faces = useMemo(() => {
    const shown = hasSeveralDoctors(doctors ?? []) ? (people ?? []) : [];
    return new Map(shown.map((person) => [person.user_id ?? '', getFullName(person)]));
  }, [doctors, people]);
  return <BlockFacesContext.Provider value={faces}>{children}</BlockFacesContext.Provider>;
}

type Props = {
  userId: string;
  className?: string;
  testID?: string;
};

/** Whose an appointment is, in the corner of its block. A clinic with one doctor needs no such face. */
export const BlockDoctorAvatar = memo(({ userId, className, testID }: Props) => {
  const faces = useContext(BlockFacesContext);
  if (!faces) {
    return (
      <BlockAvatarsProvider userIds={[userId]}>
        <BlockDoctorAvatar userId={userId} className={className} testID={testID} />
      </BlockAvatarsProvider>
    );
  }
  const name = faces.get(userId);
  return (
    name !== undefined && (
      <PlainView testID={testID} className={mergeClasses('absolute end-1 top-1 opacity-80', className)}>
        <DoctorFace userId={userId} name={name} />
      </PlainView>
    )
  );
});
