export type ControlWorld = {
  minBuild: number;
  latestBuild: number;
  downloadUrl: string;
};

export const freshControl = (): ControlWorld => ({
  minBuild: 1,
  latestBuild: 1,
  downloadUrl: 'https://murn.test/download',
});
