const HEARD_MS = 1000;

let region: ShadowRoot | null = null;
let heard: ReturnType<typeof setTimeout> | undefined;

/** Out of the page's own tree, and gone once it is heard: nobody finds a text there twice. */
export function announce(text: string): void {
  if (!region) {
    const host = document.createElement('div');
    host.setAttribute('aria-live', 'polite');
    host.style.cssText =
      'position:absolute;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
    document.body.append(host);
    region = host.attachShadow({ mode: 'closed' });
  }
  const live = region;
  live.textContent = text;
  clearTimeout(heard);
  heard = setTimeout(() => live.replaceChildren(), HEARD_MS);
}

/** A browser reads out what has the role "alert" by itself. */
export const speakAlert = (): void => {};
