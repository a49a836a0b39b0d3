/*
 * Takes a newcomer through the username, the referral code and the avatar, and sends each to the
 * server. The entries live in one state object that all the steps share, while the flow holds
 * which step is on screen and the note shown with it. A saved username leads to the referral step,
 * an applied or skipped code to the avatar step, and leaving that one replaces the route with
 * setup. Saving takes time, so the handlers ask isActive again after waiting and stop quietly once
 * the flow is no longer active.
 */
import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { ownAccount } from '../people/ownAccount';
import { type PickedImage, pickImage, UNREADABLE_PICTURE } from '../platform/imagePicker';
import { pictureOf } from '../platform/viewImage';
import { discardPendingPushTap } from '../push/session';
import { applyReferral, getMe, updateProfile } from '../server/endpoints/accounts';
import { uploadAvatar } from '../server/endpoints/uploads';
import { guildJoinTarget } from '../session/linkRules';
import { readPendingGuildInvite } from '../session/pendingGuildInvite';
import {
  handleRefusal,
  isRefusedHandle,
  useHandleAvailability,
} from '../session/useHandleAvailability';
import { AVATAR_PICTURE, type PresetAvatar } from '../ui/avatarPresets';
import { useDraft } from '../ui/useDraft';
import { useSaving } from '../ui/useSaving';
import type { AccountLoad } from './useAccountLoad';
import type { OnboardingFlow } from './useOnboardingFlow';

type Choices = {
  username: string;
  isPublic: boolean;
  referral: string;
  inviteOpened: boolean;
  /**
   * 'photo' goes together with a picture in the photo field; pickPhoto sets both in one change.
   */
  avatar: PresetAvatar | 'photo';
  photo: PickedImage | null;
};

/**
 * Also what skipFace compares with: an avatar still at 'murn' is not uploaded there, whereas
 * finish uploads it like any other.
 */
const UNTOUCHED: Choices = {
  username: '',
  isPublic: true,
  referral: '',
  inviteOpened: false,
  avatar: 'murn',
  photo: null,
};

const warnOfLostFace = (error: unknown) =>
  console.warn('avatar upload failed:', error instanceof Error ? error.message : error);

/** What a newcomer has entered; whoever signs in next on this screen starts afresh. */
function useChoices(userId: string | undefined) {
  const [choices, setChoices] = useState(UNTOUCHED);
  const [owner, setOwner] = useState(userId);
  // Reset while rendering, so that the next account never sees the former one's entries. An
  // undefined id changes nothing: A, undefined, A keeps the entries, while A, undefined, B clears
  // them. The first id to arrive after a start without one clears them too.
  if (userId !== undefined && userId !== owner) {
    setOwner(userId);
    setChoices(UNTOUCHED);
  }
  // Merges into the latest state, not the rendered one, so a change made after an await does not
  // undo those made meanwhile.
  const choose = (change: Partial<Choices>) => setChoices((last) => ({ ...last, ...change }));
  return { choices, choose };
}

export function useProfileSteps(
  flow: OnboardingFlow,
  { account, keepHandle }: Pick<AccountLoad, 'account' | 'keepHandle'>,
) {
  const { isActive, setNote, setStep } = flow;
  const router = useRouter();
  const { saving, save } = useSaving();
  const { choices, choose } = useChoices(account?.userId);
  const { username, isPublic, referral, avatar, photo } = choices;
  const referralDraft = useDraft(referral);
  const face = useRef<View>(null);
  const [availability, setAvailability] = useHandleAvailability(username);

  async function saveHandle() {
    if (!isActive()) return;
    if (!account) {
      setStep('account');
      setNote('Load your account before saving your profile.');
      return;
    }
    const handle = username.trim();
    await save(async () => {
      setNote('');
      try {
        const { userId } = await getMe();
        if (!isActive()) return;
        // The session may have changed since the account was loaded. Throwing here keeps the
        // handle from being written to somebody else's profile and ends in the catch below, like a
        // failed request.
        if (userId !== account.userId) throw new Error('Account changed');
        await updateProfile(userId, { handle, publicVisibility: isPublic });
        if (!isActive()) return;
        // Comes before the step changes, since leave() goes back to the account step as long as
        // account.handle is empty.
        keepHandle(handle);
        const invite = await readPendingGuildInvite();
        if (!isActive()) return;
        choose({ inviteOpened: invite !== null });
        setStep('referral');
        if (invite === null) return;
        // The referral step is already set by now, so it is what waits underneath when the pushed
        // guild page closes. This runs later than the code above, hence one more check.
        return () => {
          if (isActive()) router.push(guildJoinTarget(invite, { onboarding: true }));
        };
      } catch (error) {
        if (!isActive()) return;
        // A refusal is about the username itself and goes to its availability, from which
        // canSaveHandle is derived; other errors become a general note.
        const refusal = handleRefusal(error);
        if (refusal) setAvailability(refusal);
        else setNote('Your username was not saved. Check your connection and try again.');
      }
    });
  }

  async function saveReferral() {
    if (!isActive()) return;
    // Trimmed before it is measured: ' ab12 ' becomes 'AB12' and passes with 4 characters, 'ab1 '
    // fails with 3.
    const code = referral.trim().toUpperCase();
    if (!account || code.length < 4 || code.length > 12) {
      setNote('Enter a referral code with 4–12 characters, or continue without one.');
      return;
    }
    await save(async () => {
      setNote('');
      try {
        await applyReferral(account.userId, code, referralDraft);
        if (isActive()) setStep('avatar');
      } catch {
        if (!isActive()) return;
        setNote('Your referral code could not be applied. Try again, or continue without one.');
      }
    });
  }

  async function pickPhoto() {
    setNote('');
    try {
      const picked = await pickImage({ square: true, quality: 0.85 });
      // A pick that yields no picture leaves the face chosen before.
      if (picked && isActive()) choose({ avatar: 'photo', photo: picked });
    } catch {
      if (isActive()) setNote(UNREADABLE_PICTURE);
    }
  }

  /** The face on screen; a preset is kept as a picture, like a photo. */
  async function keepFace(userId: string) {
    // A photo wins whatever avatar says, so going back to a preset has to clear photo as well. A
    // failure is only logged and does not keep the newcomer from going on.
    try {
      const picture = photo ?? {
        uri: await pictureOf(face, AVATAR_PICTURE),
        mimeType: 'image/png',
      };
      // Goes on behind the next screen.
      uploadAvatar(userId, picture.uri, picture.mimeType).then(
        () => ownAccount.expire(),
        warnOfLostFace,
      );
    } catch (error) {
      warnOfLostFace(error);
    }
  }

  async function leave(keepsFace: boolean) {
    if (!isActive() || !account?.handle) {
      setStep('account');
      setNote('Your profile has not been saved. Retry loading your account to continue.');
      return;
    }
    discardPendingPushTap();
    // Awaited because a preset's picture is taken from the view on this screen, which has to be
    // there still; the upload is not waited for.
    if (keepsFace) await keepFace(account.userId);
    if (!isActive()) return;
    const name = username.trim();
    return () => {
      if (!isActive()) return;
      router.replace({
        pathname: '/setup',
        params: photo ? { name, avatar, photo: photo.uri } : { name, avatar },
      });
    };
  }

  return {
    saving,
    ...choices,
    choose,
    availability,
    canSaveHandle: username.trim().length >= 3 && !isRefusedHandle(availability),
    saveHandle,
    changeReferral(text: string) {
      choose({ referral: text.toUpperCase() });
      setNote('');
    },
    saveReferral,
    skipReferral() {
      setNote('');
      setStep('avatar');
    },
    face,
    pickPhoto,
    finish: () => save(() => leave(true)),
    /** Whoever chose no face gets one of the usual ones. */
    skipFace: () => save(() => leave(avatar !== UNTOUCHED.avatar)),
  };
}

export type ProfileSteps = ReturnType<typeof useProfileSteps>;
