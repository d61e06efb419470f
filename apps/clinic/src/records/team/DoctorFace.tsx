import { Avatar } from '../../components/Avatar';

export const DoctorFace = ({ name }: { name: string }) => <Avatar name={name} size="sm" className="size-5" />;
