/*
 * Shows the photo chooser until a photo is picked, then the studio; going back drops the photo,
 * while closing or sharing leaves the composer.
 */
import { useState } from 'react';
import { goBackOr } from '../../ui/goBack';
import { PhotoChoice } from './PhotoChoice';
import { Studio } from './Studio';
import type { Photo } from './useStudio';

const leave = () => goBackOr('/community');

export function CreateStory() {
  const [photo, setPhoto] = useState<Photo | null>(null);
  return photo ? (
    <Studio photo={photo} onBack={() => setPhoto(null)} onShared={leave} />
  ) : (
    <PhotoChoice onChoose={setPhoto} onClose={leave} />
  );
}
