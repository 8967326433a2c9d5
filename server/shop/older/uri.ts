export const uri = (kind: string, name: string) => `qem:/resources/SMP/${kind}/${name}`;
