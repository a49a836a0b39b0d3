/*
 * Shows the guild behind an invite link and lets the person join it. The route's parameters go
 * into `useJoinGuild`, which supplies the guild, its stats, the errors and the actions; this code
 * only chooses what to draw from them. A bonus refusal, known beforehand or learned from the
 * attempt, changes the sheet's text and its button together.
 */
import { useLocalSearchParams } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { bonusPhoneUsed } from '../people/guildBonus/bonusRead';
import { useGuildBonus } from '../people/guildBonus/useGuildBonus';
import { guildStatTriple } from '../people/guilds/guildFigures';
import type { Guild, GuildPeriodStats } from '../server/records/guilds';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Notice } from '../ui/Notice';
import { Sheet } from '../ui/Sheet';
import { Spinner } from '../ui/Spinner';
import { colors, textStyles } from '../ui/theme';
import { usePicture } from '../ui/usePicture';
import { BONUS_REFUSED_JOIN, BonusJoinLine, BonusPhoneRefusedLine } from './bonus/BonusJoinLine';
import { GuildButtons } from './GuildButtons';
import { GuildStatRow } from './GuildStatRow';
import { GuildTitle } from './GuildTitle';
import { Problem } from './Problem';
import { type JoinParams, useJoinGuild } from './useJoinGuild';

/** Shows who invites, before anybody joins. */
export function JoinGuild() {
  // The sheet's middle follows from these in order: a loaded guild, then a failed load that can be
  // retried, then nothing but the error text below, and otherwise the spinner.
  const { guild, stats, retry, error, joining, isRefused, join, close } = useJoinGuild(
    useLocalSearchParams<JoinParams>(),
  );
  // Either source is enough. Until the guild is loaded its id is undefined, and the button is off
  // in any case.
  const isBlocked = bonusPhoneUsed(useGuildBonus(), guild?.id) || isRefused;
  // When blocked, the refusal line takes the place of both the bonus line and the error, so only
  // one reason is shown. Cancel stays usable throughout, also while joining.
  return (
    <Sheet title="Join via invite link" onClose={close} bodyStyle={styles.body}>
      {guild ? (
        <>
          <Preview guild={guild} stats={stats} />
          {isBlocked ? null : <BonusJoinLine guildId={guild.id} />}
        </>
      ) : retry ? (
        <Notice
          title="Could not load this guild."
          action={{ label: 'Try again', onPress: retry }}
          urgent
          style={styles.waiting}
        />
      ) : error ? null : (
        <View style={styles.waiting}>
          <Spinner size={28} color={colors.textMid} />
        </View>
      )}
      {isBlocked ? <BonusPhoneRefusedLine /> : null}
      <Problem text={isBlocked ? null : error} />
      <GuildButtons
        onCancel={close}
        label={joining ? 'Joining…' : 'Join'}
        busy={joining}
        disabled={joining || !guild || isBlocked}
        onConfirm={join}
        look={isBlocked ? BONUS_REFUSED_JOIN : undefined}
      />
    </Sheet>
  );
}

type PreviewProps = { guild: Guild; stats?: GuildPeriodStats | null };

function Preview({ guild, stats }: PreviewProps) {
  // Without a usable banner the bundled one is drawn, so the sheet keeps its height.
  const banner = usePicture(guild.bannerUrl) ?? { source: murnAssets.giBanner };
  return (
    <>
      <Image {...banner} contentFit="cover" style={styles.banner} />
      <View style={styles.head}>
        <GuildTitle
          guildId={guild.id}
          name={guild.name}
          avatarUrl={guild.avatarUrl}
          memberCount={guild.memberCount}
        />
      </View>
      <GuildStatRow stats={guildStatTriple(stats)} />
      {guild.description ? <Text style={styles.text}>{guild.description}</Text> : null}
    </>
  );
}

/**
 * `head` is a row because `GuildTitle` stretches with `flex: 1`, which has to act on the width
 * here. `waiting` reserves 200 so that the sheet doesn't start out nearly empty.
 */
const styles = StyleSheet.create({
  body: { alignItems: 'stretch', gap: 16 },
  waiting: { minHeight: 200, alignItems: 'center', justifyContent: 'center' },
  banner: { alignSelf: 'stretch', height: 140, borderRadius: 20 },
  head: { flexDirection: 'row' },
  text: { ...textStyles.bodySmall, color: colors.textHigh },
});
