/** For a photo that the camera gave no name. */
export const photoName = () => `photo-${Date.now()}.jpg`;
