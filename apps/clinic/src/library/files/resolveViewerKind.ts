/** The kind of viewer that a file needs. */
export type ViewerKind = 'stl' | 'pdf' | 'dicom' | 'image' | 'unsupported';

const STL_TYPES = ['model/stl', 'application/sla', 'application/vnd.ms-pki.stl'];
export const isStlMimeType = (mimeType: string | null | undefined) => STL_TYPES.includes(mimeType ?? '');

/** The file's name counts, too, since cameras and scanners often give a type that says nothing. */
export const resolveViewerKind = (mimeType?: string | null, fileName?: string | null): ViewerKind => {
  const type = mimeType ?? '';
  const name = fileName?.toLowerCase() ?? '';
  if (isStlMimeType(type) || name.endsWith('.stl')) return 'stl';
  if (type === 'application/pdf' || name.endsWith('.pdf')) return 'pdf';
  if (type === 'application/dicom' || type === 'image/dicom-rle' || name.endsWith('.dcm')) return 'dicom';
  return type.startsWith('image/') ? 'image' : 'unsupported';
};
