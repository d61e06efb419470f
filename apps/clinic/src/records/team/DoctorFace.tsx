import { Avatar } from '../../components/Avatar';

type Props = { name: string; className?: string };

export const DoctorFace = ({ name, className = 'size-5' }: Props) => (
  <Avatar name={name} size="sm" className={className} />
);
