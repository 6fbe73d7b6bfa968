type Language = {key: string; name: string; aliases?: string[]};

export const LANGUAGES: Language[] = [
  {key: 'actionscript', name: 'ActionScript', aliases: ['as', 'as3']},
  {key: 'applescript', name: 'AppleScript'},
  {key: 'bash', name: 'Bash', aliases: ['sh']},
  {key: 'clojure', name: 'Clojure'},
  {key: 'coffeescript', name: 'CoffeeScript', aliases: ['coffee', 'coffee-script']},
  {key: 'cpp', name: 'C/C++', aliases: ['c++', 'c']},
  {key: 'cs', name: 'C#', aliases: ['c#', 'csharp']},
  {key: 'css', name: 'CSS'},
  {key: 'd', name: 'D', aliases: ['dlang']},
  {key: 'dart', name: 'Dart'},
  {key: 'delphi', name: 'Delphi'},
  {key: 'diff', name: 'Diff', aliases: ['patch', 'udiff']},
  {key: 'django', name: 'Django'},
  {key: 'dockerfile', name: 'Dockerfile', aliases: ['docker']},
  {key: 'elixir', name: 'Elixir', aliases: ['ex', 'exs']},
  {key: 'erlang', name: 'Erlang', aliases: ['erl']},
  {key: 'fortran', name: 'Fortran'},
  {key: 'fsharp', name: 'F#'},
  {key: 'gcode', name: 'G-Code'},
  {key: 'go', name: 'Go', aliases: ['golang']},
  {key: 'groovy', name: 'Groovy'},
  {key: 'handlebars', name: 'Handlebars', aliases: ['hbs', 'mustache']},
  {key: 'haskell', name: 'Haskell', aliases: ['hs']},
  {key: 'haxe', name: 'Haxe'},
  {key: 'java', name: 'Java'},
  {key: 'javascript', name: 'JavaScript', aliases: ['js', 'jsx']},
  {key: 'json', name: 'JSON'},
  {key: 'julia', name: 'Julia', aliases: ['jl']},
  {key: 'kotlin', name: 'Kotlin'},
  {key: 'latex', name: 'LaTeX', aliases: ['tex']},
  {key: 'less', name: 'Less'},
  {key: 'lisp', name: 'Lisp'},
  {key: 'lua', name: 'Lua'},
  {key: 'makefile', name: 'Makefile', aliases: ['make', 'mf', 'gnumake', 'bsdmake']},
  {key: 'markdown', name: 'Markdown', aliases: ['md', 'mkd']},
  {key: 'matlab', name: 'Matlab', aliases: ['m']},
  {key: 'objectivec', name: 'Objective C', aliases: ['objective_c', 'objc']},
  {key: 'ocaml', name: 'OCaml'},
  {key: 'perl', name: 'Perl', aliases: ['pl']},
  {key: 'pgsql', name: 'PostgreSQL', aliases: ['postgres', 'postgresql']},
  {key: 'php', name: 'PHP', aliases: ['php3', 'php4', 'php5']},
  {key: 'powershell', name: 'PowerShell', aliases: ['posh']},
  {key: 'puppet', name: 'Puppet', aliases: ['pp']},
  {key: 'python', name: 'Python', aliases: ['py']},
  {key: 'r', name: 'R', aliases: ['s']},
  {key: 'ruby', name: 'Ruby', aliases: ['rb']},
  {key: 'rust', name: 'Rust', aliases: ['rs']},
  {key: 'scala', name: 'Scala'},
  {key: 'scheme', name: 'Scheme'},
  {key: 'scss', name: 'SCSS'},
  {key: 'smalltalk', name: 'Smalltalk', aliases: ['st', 'squeak']},
  {key: 'sql', name: 'SQL'},
  {key: 'stylus', name: 'Stylus', aliases: ['styl']},
  {key: 'swift', name: 'Swift'},
  {key: 'text', name: 'Text'},
  {key: 'typescript', name: 'TypeScript', aliases: ['ts', 'tsx']},
  {key: 'vbnet', name: 'VB.Net', aliases: ['vb', 'visualbasic']},
  {key: 'vbscript', name: 'VBScript'},
  {key: 'verilog', name: 'Verilog'},
  {key: 'vhdl', name: 'VHDL'},
  {key: 'xml', name: 'HTML, XML'},
  {key: 'yaml', name: 'YAML', aliases: ['yml']},
];

/** The key of the language that a code block names, or "" when its code gets no colours. */
export function getHighlightLanguageFromNameOrAlias(nameOrAlias: string): string {
  return findLanguage(nameOrAlias)?.key ?? '';
}

/** The name to show for the language, or "". */
export function getHighlightLanguageName(nameOrAlias: string): string {
  return findLanguage(nameOrAlias)?.name ?? '';
}

function findLanguage(nameOrAlias: string): Language | undefined {
  const wanted = nameOrAlias.toLowerCase();
  return LANGUAGES.find(({key, aliases}) => key === wanted || aliases?.includes(wanted));
}
