/** Stands for a person without a picture. It is transparent: whatever lies beneath, as a first letter, shows through. */
export const EMPTY_IMAGE = {
  uri: 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7',
};
