// Development only: addresses of pictures, with spaces between them. Browsers open no photo library.
const photos = () => localStorage.getItem('murn.dev.recentPhotos')?.split(' ') ?? [];

export const recentPhotos = async (count: number): Promise<string[] | null> =>
  photos().slice(0, count);
