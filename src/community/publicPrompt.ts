import { secureStore } from '../platform/secureStore';

const keyOf = (userId: string) => `communityPublicPrompt.${userId.replace(/[^\w.-]/g, '_')}`;

/** Whether somebody was offered to make their profile public; yes where it can't be told. */
export async function publicPromptAnswered(userId: string): Promise<boolean> {
  try {
    return typeof (await secureStore.get(keyOf(userId))) === 'string';
  } catch {
    return true;
  }
}

export async function savePublicPromptAnswer(userId: string): Promise<void> {
  try {
    await secureStore.set(keyOf(userId), 'answered');
  } catch {
    // The offer is made once more.
  }
}
