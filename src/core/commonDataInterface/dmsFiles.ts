/** The file of each document on the content delivery server: for production, then for development. */
export const DMS_FILES = {
  about: ['559ee80f6af45a9d7823fc8cc031f0c1', '95438255b48e0a59ef0dfd8b528fa632'],
  appConfigForAndroid: ['8c7cbe05dbd3754bdb4307502089a72d', '60f6e2745c341c564c55a095afb586c7'],
  appWechatShare: ['f8d5c386d6b69d6fc3d73c21127fe25f', '685c829508068e411c95dc7bd4d6ae36'],
  blePrinterList: ['2258c3154c7a5e4a1652574ae87e341f', '50c4b59b3933ad0225f239797abf5ef2'],
  brdBanner: ['fddb294836346fc2868555a3f97a70ce', '1b3dc6bc4b186e278ba32f4111558b07'],
  brdPhotoAlbumModal: ['aee78db6cc457afe47393bee73de7dcd', '8971eabe6c76a1c13b18ef4203fe4b79'],
  common: ['099afd73b1a96d3a9a220ee715aeef99', '6c9176bda0d68fe2792bb58ea46da7fb'],
  customerInit: ['f26caa0a63825a0cab6b32ad34b6e103', '6209962df87f8eb2e28655ac06952693'],
  homePageBanner: ['f08d24ebdb2ec7480dd39ed9cbb36e3d', 'db5574a4e5e8f561337d1f2c17228eae'],
  industryTree: ['80e04a404559624dfd5fd9e267c67f61', '95677fa481a49b985ffa379aeb439b4d'],
  iosScanMethod: ['fc32f8e02ca2ce52f14a6a4d4eca6d6f', '32258d5abe825f95788bcd3baee064fe'],
  labelPrinterTypeList: ['e4e8b5892262c3a5329da5c13dcde590', '480348bbd2ffb07dae99b2e9255fc4d3'],
  mainScan: ['286a398777e37eddc3de8f90745054d6', '17c6f6f9de18d58c966595c23d5dbc30'],
  otherPdaSnBind: ['1a75b0a786b3ba5f2b7d08194fbdbc70', 'bad455c2afd6134aa7a1f7d774bf894a'],
  scanImportGoodsNews: ['2c7dd963fcf44d71e714d5d43dac0d46', '3648802250720d0062850787cb7fea3d'],
} as const
