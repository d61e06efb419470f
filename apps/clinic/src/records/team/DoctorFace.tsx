import { Avatar } from '#/components/Avatar';

type Props = {
  /** Identifies the person, because several may have the same name. */
  userId: string | null | undefined;
  name: string;
  className?: string;
};

export const DoctorFace = ({ className = 'size-5', ...person }: Props) => (
  <Avatar {...person} size="sm" className={className} />
);
