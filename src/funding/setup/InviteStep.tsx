/*
 * Helps the user invite friends by text message, one contact at a time. Until setup.invites holds
 * contacts it offers to sync them, or to open Settings after access was denied; after that it
 * lists them with an Invite button each. Inviting is optional, as Continue and Skip both go to the
 * broker step.
 */
import { StyleSheet, Text, View } from 'react-native';
import { openAppSettings } from '../../platform/appSettings';
import { SITE_HOST } from '../../platform/site';
import { composeText } from '../../platform/textMessage';
import { Cta } from '../../ui/Cta';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { Notice } from '../../ui/Notice';
import { PillButton } from '../../ui/PillButton';
import { StepPage } from '../../ui/StepPage';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { WizardChrome } from '../../ui/WizardChrome';
import { PersonRow } from './PersonRow';
import type { StepProps } from './useSetup';

const INVITE = `Check out Murn! I just signed up and you should too — trade on real events with friends. Download it here: https://${SITE_HOST}`;

/**
 * A text that can't be composed is passed over in silence: the catch keeps the rejection from
 * surfacing as unhandled, and void lets the button handler return at once.
 */
const sendInvite = (phone: string) => void composeText(phone, INVITE).catch(() => undefined);

export function InviteStep({ setup }: StepProps) {
  const { go } = setup;
  return (
    <WizardChrome
      progress={4}
      title="Invite your friends!"
      subtitle="You can always add funds later from your account."
      onBack={() => go('funds')}
      onSkip={() => go('broker')}
    >
      <StepPage footer={<Cta label="Continue" onPress={() => go('broker')} />}>
        <Contacts setup={setup} />
      </StepPage>
    </WizardChrome>
  );
}

function Contacts({ setup }: StepProps) {
  const { contacts, denied, syncContacts } = setup.invites;
  // Null means not synced yet, which is different from an empty list. Only here does denied
  // matter, since it swaps both the text and the action; once contacts are there, the list is
  // shown whatever denied says.
  if (!contacts) {
    return (
      <>
        <Image
          {...unspoken}
          source={murnAssets.prInviteBalloon}
          contentFit="contain"
          style={styles.picture}
        />
        <Notice
          title="Find friends from your contacts"
          text={
            denied
              ? 'Contacts access is off — enable it in Settings to invite friends by text.'
              : 'Sync your contacts to see who to invite. We never message anyone without you.'
          }
          action={
            denied
              ? { label: 'Open Settings', onPress: () => void openAppSettings() }
              : { label: 'Sync contacts', onPress: () => void syncContacts() }
          }
        />
      </>
    );
  }
  // The sync did succeed here, so there is a plain line of text and no button to sync again.
  if (contacts.length === 0) {
    return <Text style={styles.none}>No contacts with phone numbers found.</Text>;
  }
  // The disc shows the first letter of the name: "ana" gives "A", and an empty name gives "?".
  // Spreading the string splits it by code points, so a name that starts with an emoji outside the
  // basic plane is not cut into half a surrogate pair, as name[0] would do.
  return (
    <View style={styles.list}>
      {contacts.map(({ id, name, phone }) => (
        <PersonRow
          key={id}
          picture={
            <View {...unspoken} style={styles.disc}>
              <Text allowFontScaling={false} style={styles.letter}>
                {[...name][0]?.toUpperCase() ?? '?'}
              </Text>
            </View>
          }
          name={name}
          detail={phone}
        >
          <PillButton
            dark
            label="Invite"
            spoken={`Invite ${name}`}
            onPress={() => sendInvite(phone)}
          />
        </PersonRow>
      ))}
    </View>
  );
}

/**
 * The disc has a fixed size of 48, which is why its letter is set not to grow with the system font
 * size.
 */
const styles = StyleSheet.create({
  list: { gap: 16 },
  picture: { alignSelf: 'center', width: 148, height: 120, marginTop: 12, marginBottom: 28 },
  none: { ...textStyles.body, textAlign: 'center', color: colors.textMid },
  disc: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.slate200,
  },
  letter: { ...textStyles.heading, color: colors.slate600 },
});
