import type { Company, Subject } from '../company.ts'

/** An estate with its buildings, which all have the same units and floors. */
export interface Estate {
  xqmc: string
  cs: string
  qx: string
  pq: string
  dz: string
  buildings: number
  units: number
  floors: number
}

declare module '../company.ts' {
  interface Company {
    /** Provinces, their cities, districts and areas. */
    regions: Record<string, Record<string, Record<string, string[]>>>
    estates: Estate[]
  }
}

const regions: Record<string, Record<string, Record<string, string>>> = {
  浙江省: {
    杭州市: {
      西湖区: '翠苑 文新 古荡 三墩 转塘',
      滨江区: '长河 西兴 浦沿',
      拱墅区: '大关 米市巷 祥符',
      上城区: '湖滨 四季青 九堡',
      余杭区: '仓前 良渚 闲林',
      萧山区: '北干 城厢 闻堰',
    },
    宁波市: { 海曙区: '月湖 鼓楼 高桥', 鄞州区: '东柳 中河 下应', 江北区: '孔浦 文教' },
    绍兴市: { 越城区: '塔山 北海 迪荡', 柯桥区: '柯岩 华舍' },
  },
  江苏省: {
    南京市: { 鼓楼区: '华侨路 湖南路', 建邺区: '南苑 兴隆', 江宁区: '百家湖 东山' },
    苏州市: { 姑苏区: '平江 沧浪', 吴中区: '长桥 木渎' },
  },
  上海市: { 上海市: { 浦东新区: '陆家嘴 金桥 张江', 徐汇区: '漕河泾 龙华', 闵行区: '七宝 莘庄' } },
}

const estateNames: Record<string, string> = {
  翠苑: '翠湖花园 文三雅居 学府里',
  文新: '文澜府 嘉绿名邸 丰潭印象',
  古荡: '古荡湾小区 玉泉公寓',
  三墩: '西城时光 兰里家园 双桥明月苑',
  转塘: '之江云筑 象山艺墅',
  长河: '江南春晓 滨康华庭',
  西兴: '星民雅苑 江畔云庐',
  浦沿: '浦乐花苑 钱江映月',
  大关: '大关东苑 运河人家',
  米市巷: '米市里 湖墅名苑',
  祥符: '祥符桥畔 北城映象',
  湖滨: '湖滨一号院 东坡路公寓',
  四季青: '秋涛府 钱塘新语',
  九堡: '九堡家苑 东城时代',
  仓前: '梦溪云邸 仓溪雅筑',
  良渚: '良渚村语 古墩新城',
  闲林: '闲林山水里 五常花语',
  北干: '北干山庄 金城路九号',
}

export const places: Subject = {
  tables: {
    regions: () =>
      mapValues(regions, cities =>
        mapValues(cities, districts => mapValues(districts, areas => areas.split(' '))),
      ),
    estates: ({ regions }) =>
      Object.entries(regions['浙江省']!['杭州市']!).flatMap(([qx, areas]) =>
        areas.flatMap(pq =>
          (estateNames[pq]?.split(' ') ?? []).map((xqmc, i) => ({
            ...{ xqmc, cs: '杭州市', qx, pq, dz: `${pq}路${(xqmc.charCodeAt(0) % 40) * 10 + 8 + i}号` },
            ...{ buildings: 6 + (i % 3) * 4, units: 2 + (i % 2), floors: [11, 18, 6][i % 3]! },
          })),
        ),
      ),
  },
}

const mapValues = <From, To>(object: Record<string, From>, map: (value: From) => To): Record<string, To> =>
  Object.fromEntries(Object.entries(object).map(([key, value]) => [key, map(value)]))

/** The estate that an address names. */
export const estateOf = (company: Company, xqmc: string) => company.estates.find(one => one.xqmc === xqmc)
