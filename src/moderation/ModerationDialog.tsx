import { ModerationSurface } from './ModerationSurface';
import { useModeration } from './useModeration';

export function ModerationDialog() {
  const { controller, state } = useModeration();
  const { target } = state;
  if (!controller || !target) return null;
  const key = `${target.authorId}:${target.label}:${target.subjectId}`;
  return <ModerationSurface key={key} controller={controller} state={state} target={target} />;
}
