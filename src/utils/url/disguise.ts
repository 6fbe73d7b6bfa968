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
 * A bare name counts only where the text begins with it: sentences are full of "Node.js" and "user.name". Quotes,
 * brackets and pictures may stand before it, but no "@", which begins a mention.
 */
const BARE_ADDRESS = /^[^\p{L}\p{N}@]*([\p{L}\p{N}][\p{L}\p{N}-]*(?:\.[\p{L}\p{N}-]+)+)(?![\p{L}\p{N}@-])/u;
/**
 * After "https" three signs look like "://" whichever they are. Before "://" any letters may look like "https", but
 * then only a name with a dot counts. What stands before an "@" is no part of the host.
 */
const FULL_ADDRESS =
  /(?:\bhttps?(?::[/\\]+|[^\p{L}\p{N}\s]{3})|\p{L}\s*:\/\/\s*(?=[^\s/]*\.\p{L})|\bwww\.)(?:([^\s/\\?#]{0,200})@)?([\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)*)/giu;
/** Stands for the server of a relative address. Under "https", "https:evil.example" would count as relative. */
const SERVER = 'wss://server.invalid';
const UNSEEN = /[\p{Default_Ignorable_Code_Point}\p{M}]/gu;
/** No language needs these marks, after which letters stand in another order than they have. */
const TURNS_LETTERS = /[\u202d\u202e]/;
/** Between these marks of Arabic and Hebrew texts, words can stand in another order. A dot beside a mark moves, too. */
const MOVES_WORDS =
  /(\.)(?=[\u061c\u200e\u200f\u202a-\u202c\u2066-\u2069])|[\u061c\u200e\u200f\u202a-\u202c\u2066-\u2069]+(\.?)/u;
/** Cyrillic and Greek letters, each before the Latin one that it looks like. */
const LOOK_ALIKES =
  '\u0430a\u03b1a\u0441c\u0501d\u0435e\u04bbh\u0456i\u03b9i\u0458j\u04cfl\u043eo\u03bfo\u0440p\u03c1p\u0455s\u03bdv\u0445x\u0443y';

/** The host that a link leads to when its text names the address of another one, or hides what it names. */
export function findOtherHost(label: string, href: string): string | undefined {
  const target = hostOf(href);
  const leadsElsewhere = (named: string) => {
    const shown = hostOf(`https://${named}`);
    return target !== shown && !target.endsWith(`.${shown}`);
  };
  const isDisguised = () =>
    TURNS_LETTERS.test(label) ||
    [label, label.split(MOVES_WORDS).reverse().join('')].flatMap(namedHosts).some(leadsElsewhere);
  return target && isDisguised() ? target : undefined;
}

function namedHosts(label: string): string[] {
  const text = label.normalize('NFKC').replace(UNSEEN, '').replaceAll('\u3002', '.').trim();
  const [, bare = ''] = BARE_ADDRESS.exec(text) ?? [];
  const ending = bare.slice(bare.lastIndexOf('.') + 1).toLowerCase();
  // Without a Latin letter, it is the beginning of a sentence, such as "1." and a short Russian word.
  const isAddress = ENDINGS.has(ending) || (/[a-z]/i.test(bare) && ENDINGS.has(withLatinLetters(ending)));
  // Readers take "bank.example" for the host of "https://bank.example@evil.example".
  const full = [...text.matchAll(FULL_ADDRESS)].flatMap(([, user = '', host]) =>
    user.includes('.') ? [user, host] : [host],
  );
  return isAddress ? [bare, ...full] : full;
}

function withLatinLetters(text: string): string {
  return text.replace(/[^ -~]/g, (letter) => {
    const place = LOOK_ALIKES.indexOf(letter);
    return place < 0 ? letter : LOOK_ALIKES[place + 1];
  });
}

/**
 * Parses like a browser, for which "http:/\evil.example" and "//evil.example" are addresses. Empty for a page of the
 * server's own and for what names no host, such as an e-mail address.
 */
function hostOf(address: string): string {
  const url = URL.canParse(address, SERVER) ? new URL(address, SERVER) : undefined;
  return url && url.origin !== SERVER ? unmistakable(url.hostname).replace(/^www\./, '') : '';
}
