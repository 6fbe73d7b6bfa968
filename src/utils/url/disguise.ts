import {unmistakable} from './parse';

/**
 * What follows the last dot of most hosts. Some countries are missing, since "user.id" and "main.rs" are no addresses,
 * and a question that comes too often is clicked away.
 */
const ENDINGS = new Set(
  `app biz cloud com dev edu example gov info int internal mil net online org shop site store tech xyz ac ad ae af ag ai al am ao aq ar at au aw ax az
  ba bb bd be bf bg bh bi bj bm bn bo br bs bt bw by bz ca cd cf cg ch ci ck cl cm cn co cr cu cv cw cx cy cz de dj dk
  dm do dz ec ee eg er es et eu fi fj fk fm fo fr ga gd ge gf gg gh gi gl gm gn gp gq gr gt gu gw gy hk hm hn hr ht hu
  ie il im in io iq ir it je jm jo jp ke kg kh ki km kn kp kr kw ky kz la lb lc li lk lr ls lt lu lv ly ma mc me mg mh
  mn mo mp mq mr ms mt mu mv mw mx my mz na nc ne nf ng ni nl no np nr nu nz om pa pe pf pg ph pk pl pm pn pr pt pw qa
  re ro ru rw sa sb sc sd se sg si sk sl sm sn sr ss su sv sx sy sz tc td tf tg th tj tk tl tm tn to tr tt tv tw tz ua
  ug uk us uy uz va vc ve vg vi vn vu ws ye yt za zm zw`.split(/\s+/),
);

/**
 * A bare name counts only where the text begins with it: sentences are full of "Node.js" and "user.name". Quotes, brackets
 * and pictures may stand before it, but no "@", which begins a mention.
 */
const BARE_ADDRESS = /^[^\p{L}\p{N}@]*([\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)+)(?![\p{L}\p{N}@-])/u;
/**
 * After "https" three signs look like "://" whichever they are. Before "://" any letters may look like "https", but then
 * only a name with a dot counts. What stands before an "@" is no part of the host.
 */
const FULL_ADDRESS =
  /(?:\bhttps?(?::[/\\]+|[^\p{L}\p{N}\s]{3})|\p{L}\s*:\/\/\s*(?=[^\s/]*\.\p{L})|\bwww\.)(?:([^\s/\\?#]*)@)?([\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)*)/giu;
/** Stands for whichever server a relative address belongs to. */
const SERVER = 'https://server.invalid';
const INVISIBLE = /\p{Default_Ignorable_Code_Point}/gu;

/** The host that a link leads to when its text names the address of another one. */
export function findOtherHost(label: string, href: string): string | undefined {
  const target = hostOf(href);
  const leadsElsewhere = (named: string) => {
    const shown = hostOf(`https://${named}`);
    return target !== shown && !target.endsWith(`.${shown}`);
  };
  return target && namedHosts(label).some(leadsElsewhere) ? target : undefined;
}

function namedHosts(label: string): string[] {
  const text = label.normalize('NFKC').replace(INVISIBLE, '').trim();
  const [, bare = ''] = BARE_ADDRESS.exec(text) ?? [];
  const isAddress = ENDINGS.has(bare.slice(bare.lastIndexOf('.') + 1).toLowerCase());
  // Readers take "bank.example" for the host of "https://bank.example@evil.example".
  const full = [...text.matchAll(FULL_ADDRESS)].flatMap(([, user = '', host]) =>
    user.includes('.') ? [user, host] : [host],
  );
  return isAddress ? [bare, ...full] : full;
}

/**
 * Parses like a browser, for which "http:/\evil.example" and "//evil.example" are addresses. Empty for a page of the
 * server's own and for anything but web addresses.
 */
function hostOf(address: string): string {
  const url = URL.canParse(address, SERVER) ? new URL(address, SERVER) : undefined;
  return url && url.origin !== SERVER && /^https?:$/.test(url.protocol)
    ? unmistakable(url.hostname).replace(/^www\./, '')
    : '';
}
