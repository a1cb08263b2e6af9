function qualities(compression: number, highDefinition: number, nondestructively: number) {
  const list = [
    { value: compression, label: '清晰', as: 'compression' },
    { value: highDefinition, label: '高清', as: 'highDefinition' },
    { value: nondestructively, label: '原图', as: 'nondestructively' },
  ] as const
  return { list, compression, highDefinition, nondestructively } as const
}

/** Choices of the personal setting `pictureQuality`, for uploads. */
export const pictureQualityList = qualities(1, 1.5, 2)

/** Choices of the personal setting `downPictureQuality`. */
export const downPictureQualityList = qualities(1, 2, 3)
