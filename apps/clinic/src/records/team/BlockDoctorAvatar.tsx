import { type Observable, observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { createContext, memo, type ReactNode, useContext, useLayoutEffect, useMemo, useState } from 'react';
import { Avatar } from '#/components/Avatar';
import { PlainView } from '#/components/plain/PlainView';
import { useLiveQuery } from '#/library/data/liveQueries';
import { EMPTY_IMAGE } from '#/library/images/EMPTY_IMAGE';
import { useProfilePictureUrl } from '#/library/images/useProfilePictureUrl';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { createBuildDoctorsQuery, createBuildUserNamesQuery } from './memberQueries';
import { hasSeveralDoctors } from './useIsMultiDoctorOrg';

/** The names behind the faces, by user; empty where one doctor does everything. */
export const BlockFacesContext = createContext<ReadonlyMap<string, string> | null>(null);

/** Addresses by user. Apart from the names, so that a picture that arrives draws only its own person's blocks again. */
type Pictures = Observable<Record<string, string>>;
const noPictures = (): Pictures => observable<Record<string, string>>({});
const PicturesContext = createContext(noPictures());

/** Users who have left the clinic. */
const LeftContext = createContext<ReadonlySet<string>>(new Set());

type ProviderProps = {
  userIds: readonly string[];
  /** Those among them who have left the clinic. */
  leftUserIds?: readonly string[];
  /** Whose appointments are in sight: beside those of another doctor, one needs a face, too. */
  doctorsInSight?: readonly string[];
  children: ReactNode;
};

const NOBODY: readonly string[] = [];

/** Reads once for all blocks of a calendar whose they are, and looks up each face once. */
export function BlockAvatarsProvider({
  userIds,
  leftUserIds = NOBODY,
  doctorsInSight = NOBODY,
  children,
}: ProviderProps) {
  const { organizationId } = useNullableOrganization();
  const { data: doctors } = useLiveQuery(
    useMemo(() => createBuildDoctorsQuery(organizationId ?? ''), [organizationId]),
    'organization:active-doctors',
  );
  const question = JSON.stringify([...new Set(userIds)].sort());
  const wanted = useMemo((): string[] => JSON.parse(question), [question]);
  const { data: people } = useLiveQuery(
    useMemo(() => createBuildUserNamesQuery(wanted), [wanted]),
    'calendar:faces',
  );
  const hasFaces = hasSeveralDoctors([...(doctors ?? []), ...doctorsInSight.map((user_id) => ({ user_id }))]);
  const faces = useMemo(() => {
    const shown = hasFaces ? (people ?? []) : [];
    return new Map(shown.map((person) => [person.user_id ?? '', getFullName(person)]));
  }, [hasFaces, people]);
  const left = useMemo(() => new Set(leftUserIds), [leftUserIds]);
  const [pictures$] = useState(noPictures);
  return (
    <BlockFacesContext.Provider value={faces}>
      <LeftContext.Provider value={left}>
        <PicturesContext.Provider value={pictures$}>
          {/* Before their names are read: else letters would show first, at every start. */}
          {wanted.map((userId) => (
            <Picture key={userId} userId={userId} pictures$={pictures$} />
          ))}
          {children}
        </PicturesContext.Provider>
      </LeftContext.Provider>
    </BlockFacesContext.Provider>
  );
}

/** Draws nothing. */
function Picture({ userId, pictures$ }: { userId: string; pictures$: Pictures }) {
  const [source] = useProfilePictureUrl(userId);
  const address = source === EMPTY_IMAGE ? '' : source.uri;
  useLayoutEffect(() => pictures$[userId]?.set(address), [userId, address, pictures$]);
  return null;
}

type Props = {
  userId: string;
  /** Whether it is still to come: somebody has to take it over then from a doctor who has left. */
  isComing?: boolean;
  className?: string;
  testID?: string;
};

/** Whose an appointment is, in the corner of its block. A clinic with one doctor needs no such face. */
export const BlockDoctorAvatar = memo(({ userId, isComing = false, className, testID }: Props) => {
  const faces = useContext(BlockFacesContext);
  const isOrphaned = useContext(LeftContext).has(userId) && isComing;
  const photo = useValue(useContext(PicturesContext)[userId]);
  if (!faces) {
    return (
      <BlockAvatarsProvider userIds={[userId]}>
        <BlockDoctorAvatar {...{ userId, isComing, className, testID }} />
      </BlockAvatarsProvider>
    );
  }
  const name = faces.get(userId);
  return (
    name !== undefined && (
      <PlainView testID={testID} className={mergeClasses('absolute end-1 top-1 opacity-80', className)}>
        <Avatar
          name={name}
          photo={photo}
          size="sm"
          className={mergeClasses('size-5', isOrphaned && 'border-2 border-warning-600')}
        />
      </PlainView>
    )
  );
});
