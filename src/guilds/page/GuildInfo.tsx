/*
 * Lays out the guild's front page as one pull-to-refresh scroll view. The state and actions come
 * in through the single page object, which is handed on whole to the sections that pick their own
 * fields from it, while the bonus and portfolio cards get plain values. Being a member is read
 * from the role alone, and it decides what the bonus card offers and whether the closing notice
 * may show.
 */
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { guildMetricValue, guildStatTriple } from '../../people/guilds/guildFigures';
import { EdgeScrollView } from '../../ui/EdgeScrollView';
import { Notice } from '../../ui/Notice';
import { usePageWidth } from '../../ui/pageWidth';
import { BonusGuildCard } from '../bonus/BonusGuildCard';
import { GuildBadges } from './GuildBadges';
import { GuildHeader } from './GuildHeader';
import { GuildPortfolioCard } from './GuildPortfolioCard';
import { InviteLink } from './InviteLink';
import { RemovedMembers } from './RemovedMembers';
import { TopMembers } from './TopMembers';
import type { GuildPart } from './useGuildPage';

/**
 * Shared by the content padding and the bonus card's width, so the two have to change together.
 */
const SIDE = 12;

/** What members see as "Info" and visitors as "Activity". */
export function GuildInfo({ page }: GuildPart) {
  const { bottom } = useSafeAreaInsets();
  const width = usePageWidth();
  const { guildId, guild, role, stats, refreshing, refresh, toggleMembership } = page;
  // A visitor's role is null. The notice at the end needs both no role and a falsy Volume figure,
  // so a member doesn't see it even in a guild without trades.
  const isMember = role !== null;
  return (
    <EdgeScrollView
      refreshing={refreshing}
      onRefresh={refresh}
      paddingBottom={bottom + 24}
      contentContainerStyle={styles.content}
    >
      <GuildHeader page={page} />
      <BonusGuildCard
        guildId={guildId}
        width={width - 2 * SIDE}
        joined={isMember}
        onJoin={() => {
          // The action is a toggle, so a join press from somebody who already has a role must not
          // reach it.
          if (!isMember) void toggleMembership();
        }}
      />
      <InviteLink page={page} />
      <RemovedMembers page={page} />
      <GuildBadges page={page} />
      <TopMembers page={page} />
      <GuildPortfolioCard
        name={guild.name}
        stats={guildStatTriple(stats)}
        avatarUri={guild.avatarUrl}
      />
      {isMember || guildMetricValue(stats, 'Volume') ? null : (
        <Notice title="No recent activity" text="Members’ trades will show up here." />
      )}
    </EdgeScrollView>
  );
}

const styles = StyleSheet.create({ content: { paddingHorizontal: SIDE, paddingTop: 12, gap: 24 } });
